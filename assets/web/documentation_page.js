// Fits the documentation site into the in-app browser. It runs after every load, on other sites too, where most of it
// finds nothing to do; running it again changes nothing. topGap is the room kept above the page, heightReduction what the
// navigation sidebar is lower than the view, both in pixels.
(topGap, heightReduction, collapsed) => {
    const containers = '#page, #content, .site-content, .elementor, .elementor-element, .velquarin-docs-container, .e-con, ' +
        '.e-con-inner, .elementor-widget-shortcode, .elementor-shortcode, .elementor-section, .elementor-column, main, ' +
        '#main, #primary';
    const siteHeaders = 'header, .header, #header, .site-header, .top-bar, .elementor-location-header, .navbar';
    const missingIds = [
        ['getting-started', 'account', 'account-registration'],
        ['getting-started', 'login', 'initial-sync'],
        ['getting-started', 'sync', 'initial-sync'],
        ['getting-started', 'offline', 'offline-mode'],
        ['creating-a-tour', 'wizard', 'setup-wizard-steps'],
        ['creating-a-tour', '7-step', 'setup-wizard-steps'],
        ['creating-a-tour', 'auto-setup', 'auto-setup-agent'],
        ['the-promote-tab', 'press release', 'press-release'],
        ['the-promote-tab', 'local media', 'local-media'],
        ['the-promote-tab', 'outreach', 'outreach-management'],
    ];
    const sidebarTransition = 'width 0.35s cubic-bezier(0.4, 0, 0.2, 1), max-width 0.35s cubic-bezier(0.4, 0, 0.2, 1), ' +
        'margin 0.35s cubic-bezier(0.4, 0, 0.2, 1), opacity 0.25s, visibility 0.35s';
    // Every rule is made important: the site has its own opinion on each.
    const rules = `
        :root, html, body { color-scheme: light; }
        html { margin: 0; padding: 0; overflow-x: hidden; overflow-y: scroll; scrollbar-width: thin;
            scrollbar-color: rgba(0, 0, 0, 0.25) transparent; }
        body { margin: 0; padding: ${topGap}px 30px 30px; box-sizing: border-box; overflow: visible; }
        ${containers} { overflow: visible; contain: none; transform: none; }

        .elementor > .e-con:first-child, .elementor > .elementor-section:first-child { margin-top: 0; padding-top: 0; row-gap: 0; }
        .elementor-widget-heading { margin-top: 0; margin-bottom: 28px; padding-top: 0; padding-bottom: 0; }
        .elementor-widget-heading .elementor-heading-title { margin: 0; padding: 0; }
        .elementor-widget-spacer { display: none; height: 0; }
        .elementor-widget-shortcode, .elementor-shortcode { margin-top: 0; padding-top: 0; }

        .velquarin-docs-container { overflow: visible; align-items: flex-start; margin-top: 0; padding-top: 0; transition: all 0.35s; }
        .velquarin-docs-sidebar { position: sticky; top: ${topGap}px; align-self: flex-start; overflow-y: auto;
            max-height: calc(100vh - ${heightReduction}px); transition: ${sidebarTransition}; scrollbar-width: none; }
        .velquarin-docs-sidebar::-webkit-scrollbar { display: none; }
        .velquarin-docs-container.sidebar-hidden .velquarin-docs-sidebar { width: 0; max-width: 0; min-width: 0;
            margin: 0 -30px 0 0; padding: 0; opacity: 0; visibility: hidden; pointer-events: none; overflow: hidden; }
        .velquarin-docs-container.sidebar-hidden .velquarin-docs-content { width: 100%; max-width: 100%; flex: 1 1 100%; }

        .velquarin-docs-content { padding-top: 0; padding-bottom: 30px; transition: width 0.35s, max-width 0.35s; }
        .velquarin-docs-content section { margin-top: 0; padding-top: 0; margin-bottom: 30px; padding-bottom: 20px; }
        .velquarin-docs-content h2 { margin-top: 0; padding-top: 0; margin-bottom: 0.5em; }
        .velquarin-docs-content > section:first-of-type h2:first-of-type,
        .velquarin-docs-content > h2:first-child { margin-top: -6px; }

        .velquarin-docs-sidebar nav > ul > li > a { font-size: 15px; }
        .velquarin-docs-sidebar nav ul li ul li a { font-size: 13px; transition: none; }
        .velquarin-docs-sidebar nav ul li ul li a.active { color: #6CC590; font-weight: 600; }
        .velquarin-docs-sidebar nav li > a::after, .velquarin-docs-sidebar nav .dropdown-arrow { display: none; }

        ::-webkit-scrollbar { width: 8px; height: 8px; }
        ::-webkit-scrollbar-track, ::-webkit-scrollbar-corner { background: transparent; }
        ::-webkit-scrollbar-thumb { background: rgba(0, 0, 0, 0.25); border-radius: 6px; }
        ::-webkit-scrollbar-thumb:hover { background: rgba(0, 0, 0, 0.45); }
        ::-webkit-scrollbar-button { display: none; }
    `.replaceAll(';', ' !important;');

    const all = selector => [...document.querySelectorAll(selector)];
    const setImportant = (element, styles) => {
        for (const [name, value] of Object.entries(styles)) element.style.setProperty(name, value, 'important');
    };
    const topInPage = element => element.getBoundingClientRect().top + window.scrollY;

    function applyRightScrollbar() {
        let style = document.getElementById('custom-right-scrollbar-style');
        if (!style) {
            style = document.createElement('style');
            style.id = 'custom-right-scrollbar-style';
            (document.head || document.documentElement).append(style);
        }
        style.textContent = rules;
    }

    function ensureSidebarSticky() {
        const sidebar = document.querySelector('.velquarin-docs-sidebar');
        if (!sidebar) return;
        for (let outer = sidebar.parentElement; outer && outer !== document.documentElement; outer = outer.parentElement)
            setImportant(outer, {overflow: 'visible', contain: 'none', transform: 'none'});
        setImportant(sidebar, {position: 'sticky', top: `${topGap}px`, 'align-self': 'flex-start', 'z-index': '99'});
    }

    function cleanupInjectedElements() {
        for (const id of ['docs-sidebar-hide-button', 'docs-sidebar-expand-button']) document.getElementById(id)?.remove();
    }

    // The last wish counts, also for the later runs below.
    window.__toggleSidebar = collapse => {
        collapsed = collapse;
        document.querySelector('.velquarin-docs-container')?.classList.toggle('sidebar-hidden', collapse);
    };

    function hideNavLinks() {
        for (const header of all(siteHeaders)) setImportant(header, {display: 'none'});
        for (const link of all('a')) {
            if (!['download', 'demo', 'pricing'].includes(link.textContent.trim().toLowerCase())) continue;
            setImportant(link, {display: 'none'});
            if (link.parentElement?.tagName === 'LI') setImportant(link.parentElement, {display: 'none'});
        }
    }

    function fixMissingContentIds() {
        for (const [section, text, id] of missingIds) {
            if (document.getElementById(id)) continue;
            const heading = all(`#${section} h2, #${section} h3, #${section} h4`)
                .find(each => each.textContent.toLowerCase().includes(text));
            if (heading) heading.id = id;
        }
    }

    // The site's own script takes the mark away while scrolling.
    function patchSubLinks() {
        for (const link of all('.velquarin-docs-sidebar nav ul li ul li a')) {
            if (link.keepsActive !== undefined) continue;
            link.keepsActive = false;
            const remove = link.classList.remove.bind(link.classList);
            link.classList.remove = (...names) => remove(...names.filter(name => name !== 'active' || !link.keepsActive));
        }
    }

    function updateDocsScrollSpy() {
        fixMissingContentIds();
        patchSubLinks();
        const places = all('.velquarin-docs-content section[id], .velquarin-docs-content [id]');
        if (places.length === 0) return;
        const target = '#' + (places.filter(place => topInPage(place) <= window.scrollY + 200).pop() || places[0]).id;
        for (const item of all('.velquarin-docs-sidebar nav > ul > li')) markItem(item, target);
    }

    function markItem(item, target) {
        const link = item.querySelector(':scope > a');
        const subLinks = [...item.querySelectorAll('ul li a')];
        const dot = item.querySelector('.timeline-dot');
        const pointsThere = each => each?.getAttribute('href') === target;
        for (const each of subLinks) {
            each.keepsActive = pointsThere(each);
            each.classList.toggle('active', each.keepsActive);
        }
        const isOpen = pointsThere(link) || subLinks.some(pointsThere);
        item.classList.toggle('open', isOpen);
        link?.classList.toggle('active', isOpen);
        dot?.classList.toggle('active', isOpen);
        const progress = document.querySelector('.docs-timeline .timeline-progress');
        if (!isOpen || !dot || !progress) return;
        const middle = dot.getBoundingClientRect().top + dot.offsetHeight / 2;
        progress.style.height = `${middle - progress.closest('.docs-timeline').getBoundingClientRect().top}px`;
    }

    function setupLinkClickHandlers() {
        fixMissingContentIds();
        patchSubLinks();
        for (const link of all('.velquarin-docs-sidebar a[href^="#"]')) {
            if (link.scrollsSmoothly) continue;
            link.scrollsSmoothly = true;
            link.addEventListener('click', event => {
                event.preventDefault();
                event.stopImmediatePropagation();
                fixMissingContentIds();
                const target = document.getElementById(decodeURIComponent(link.getAttribute('href').slice(1)));
                if (!target) return;
                window.scrollTo({top: topInPage(target) - topGap, behavior: 'smooth'});
                setTimeout(updateDocsScrollSpy, 250);
            }, true);
        }
    }

    function fit() {
        applyRightScrollbar();
        ensureSidebarSticky();
        hideNavLinks();
        cleanupInjectedElements();
        setupLinkClickHandlers();
        updateDocsScrollSpy();
        window.__toggleSidebar(collapsed);
    }

    fit();
    if (!window.followsDocsScroll) {
        window.followsDocsScroll = true;
        window.addEventListener('scroll', updateDocsScrollSpy, true);
    }
    for (const delay of [500, 1000, 2000]) setTimeout(fit, delay);       // the site builds some of its content late
}

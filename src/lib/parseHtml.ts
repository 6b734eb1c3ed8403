/**
 * Parses HTML in a document of its own: nothing in it loads or runs. Chromium still logs each event handler that the
 * page's security policy would block.
 */
export const parseHtml = (html: string) => new DOMParser().parseFromString(html, 'text/html')

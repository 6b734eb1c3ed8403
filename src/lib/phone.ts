/**
 * The media queries for phones. Style sheets use them as `(--phone)`, `(--landscape)` and `(--desk)`. A phone in
 * landscape is as wide as a small window, but not as high. Above an open keyboard, phones in portrait and tablets are not
 * high either, so the width distinguishes them.
 */
export const LANDSCAPE = '((480px <= width < 1024px) and (height < 480px))'
export const PHONE = `((width < 768px) or ${LANDSCAPE})`
export const DESK = `(not ${PHONE})`

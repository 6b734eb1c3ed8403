import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from '@playwright/test'

const PICTURE = '"data:image/gif;base64,R0lGODlhAQABAAAAACwAAAAAAQABAAA="'
const folder = join(import.meta.dirname, '..', 'node_modules', 'foundation-emails', '.templates')
/** Complete HTML mails of other programs: with nested tables, style sheets and unclosed elements. */
export const mails = readdirSync(folder)
  .filter((name) => name.endsWith('.html'))
  .map((name) => readFileSync(join(folder, name), 'utf8').replace(/"http:[^"]*"/g, PICTURE))

/** The visible words of an HTML text. */
export const words = (page: Page, html: string) =>
  page.evaluate((html) => {
    const { body } = new DOMParser().parseFromString(html, 'text/html')
    for (const style of body.querySelectorAll('style')) style.remove()
    return body.textContent.split(/\s+/).filter(Boolean).join(' ')
  }, html)

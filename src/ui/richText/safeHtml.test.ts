import { expect, it, test } from 'vitest'
import { attacks } from './attacks.ts'
import { safeHtml } from './safeHtml.ts'

it.each(attacks)('removes everything executable from %s', (attack) => {
  const { body } = new DOMParser().parseFromString(safeHtml(attack), 'text/html')
  for (const element of body.querySelectorAll('*')) {
    expect(element.matches('script, style, iframe, object, embed, base, meta, link, form, svg, math')).toBe(false)
    for (const { name, value } of element.attributes) {
      expect(name).not.toMatch(/^on|^(srcdoc|formaction)$/i)
      expect(value.replace(/[\0- ]/g, '')).not.toMatch(/^(javascript|vbscript|data:text)/i)
    }
  }
})

test.each([
  '<p style="margin:0;font-family:Calibri" class="MsoNormal">A &amp; B&nbsp;&lt;c&gt;</p>',
  '<table width="600" cellpadding="0" bgcolor="#ffffff"><tbody><tr><td valign="top"><font color="red" face="Arial">x</font></td></tr></tbody></table>',
  '<a href="https://example.org/?a=1&amp;b=2" target="_blank">x</a><a href="mailto:a@b.de">y</a><img src="cid:logo@1" alt="">',
  '<span class="textmarke fr-deletable blockinput" data-item="projekt.name" data-name="TEXTMARK.PROJECT_NAME">x</span>',
  '<span data-mention="user" data-mention-user="12" contenteditable="false" class="fr-deletable">@Anna</span>',
  '<div style="display:none;" id="tnw-ticket4711|12">&nbsp;</div>\n<div style="display:none;" id="tnw-project4711|8">&nbsp;</div>',
  ' loose text, <br> and @(Anna Berg)[user:12]',
])('keeps harmless HTML unchanged: %s', (html) => {
  expect(safeHtml(html)).toBe(html)
})

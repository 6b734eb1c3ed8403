import { expect, it, test } from 'vitest'
import { safeHtml } from './safeHtml.ts'

// What the usual collections try, one of each kind.
const attacks = [
  '<script>alert(1)</script>',
  '<SCRIPT SRC=//evil.example/x.js></SCRIPT>',
  '<scr<script>ipt>alert(1)</scr</script>ipt>',
  '<img src=x onerror=alert(1)>',
  '<img src=x oNeRrOr=alert(1)//',
  '<IMG """><SCRIPT>alert(1)</SCRIPT>"\\>',
  '<img src="javascript:alert(1)">',
  '<a href="javascript:alert(1)">x</a>',
  '<a href="jav&#x09;ascript:alert(1)">x</a>',
  '<a href=" &#14; javascript:alert(1)">x</a>',
  '<a href="&#106;&#97;&#118;&#97;&#115;&#99;&#114;&#105;&#112;&#116;&#58;alert(1)">x</a>',
  '<a href="vbscript:msgbox(1)">x</a>',
  '<a href="data:text/html;base64,PHNjcmlwdD5hbGVydCgxKTwvc2NyaXB0Pg==">x</a>',
  '<svg onload=alert(1)>',
  '<svg><script>alert(1)</script></svg>',
  '<svg><a xlink:href="javascript:alert(1)"><text>x</text></a></svg>',
  '<svg><animate onbegin=alert(1) attributeName=x></svg>',
  '<math><mi xlink:href="javascript:alert(1)">x</mi></math>',
  '<body onload=alert(1)>',
  '<body background="javascript:alert(1)">',
  '<iframe src="javascript:alert(1)"></iframe>',
  '<iframe srcdoc="<script>alert(1)</script>"></iframe>',
  '<object data="javascript:alert(1)"></object>',
  '<embed src="javascript:alert(1)">',
  '<form action="https://evil.example"><input name=password><button formaction="javascript:alert(1)">OK</button></form>',
  '<input autofocus onfocus=alert(1)>',
  '<details open ontoggle=alert(1)>',
  '<video><source onerror="alert(1)"></video>',
  '<base href="javascript:alert(1)//">',
  '<meta http-equiv="refresh" content="0;url=javascript:alert(1)">',
  '<link rel=stylesheet href="javascript:alert(1)">',
  '<style>@import "javascript:alert(1)"; body { display: none }</style>',
  '<noscript><p title="</noscript><img src=x onerror=alert(1)>">',
  '<template><img src=x onerror=alert(1)></template>',
  '<math><mtext><table><mglyph><style><!--</style><img title="--&gt;&lt;img src=1 onerror=alert(1)&gt;">',
  '<!--<img src="--><img src=x onerror=alert(1)//">',
  '<div contenteditable onblur=alert(1) tabindex=1 id=x></div>',
  '<table background="javascript:alert(1)"><td background="javascript:alert(1)">x',
]

it.each(attacks)('keeps nothing of %s that could run', (attack) => {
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
])('what is harmless stays letter by letter: %s', (html) => {
  expect(safeHtml(html)).toBe(html)
})

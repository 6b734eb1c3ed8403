// E-mails in all states: received, sent, draft, being sent and failed; and the signatures.
import type { Row } from '../store.ts'
import { uuid } from './choices.ts'
import type { Kit } from './kit.ts'
import { about, subjectsOf } from './subjects.ts'
import * as texts from './texts.ts'

const signature = (name: string, more = '') =>
  `<p>Mit freundlichen Grüßen</p><p><b>${name}</b>${more}<br>Musterwerk GmbH · Industriestraße 12 · 30159 Hannover<br><a href="https://www.musterwerk.example">www.musterwerk.example</a></p>`

/** A mail as other programs write it: with tables, fonts, a tracking pixel and quoted mails. */
const foreign = (body: string, sender: string) =>
  `<html xmlns:o="urn:schemas-microsoft-com:office:office"><head><style>p.MsoNormal{margin:0cm;font-size:11pt}</style></head><body lang="DE"><div class="WordSection1">${body.replaceAll('<p>', '<p class="MsoNormal">')}<p class="MsoNormal"><o:p>&nbsp;</o:p></p></div><table border="0" cellpadding="0" width="420"><tr><td style="border-top:solid #4472C4 1pt"><span style="font-size:8pt;color:gray">${sender}</span></td></tr></table><img src="https://zaehlpixel.example/offen.gif?an=musterwerk" width="1" height="1"><blockquote style="border-left:1px solid #ccc;padding-left:1ex"><p>Am Montag schrieb die Musterwerk GmbH:</p><p>Guten Tag, wie besprochen.</p></blockquote></body></html>`

export function seedMail(kit: Kit) {
  const { many: howMany, later, workingHours, get, put, file } = kit
  const { any } = subjectsOf(kit)

  later('eMail', (r) =>
    workingHours(r, howMany(1200))
      .map((datum, index, { length }): Row => {
        const code = index + 1
        const fromEnd = length - code
        const isIncoming = r.chance(0.55) && fromEnd > 5
        const isDraft = [1, 4].includes(fromEnd)
        const subject = any(r, { projects: 0.3 })
        const person = get('contact', subject.contact)
        const partner = get(subject.type === 'LIEFERANT' ? 'supplier' : 'customer', subject.company)
        const theirs = String(person?.eMail ?? partner?.eMail ?? 'unbekannt@post.example')
        const name = String(person?.anzeigename ?? partner?.name)
        const benutzerCode = r.int(1, 11)
        const colleague = get('user', benutzerCode)!
        const { title, html } = texts.write(r, texts.mails)
        const greeting = `<p>Guten Tag ${isIncoming ? String(colleague.anzeigename) : name},</p>${html}`
        const bodyHtml = isIncoming ? foreign(greeting, name) : greeting + signature(String(colleague.anzeigename))
        const contacts = person
          ? [
              {
                id: `${subject.type === 'LIEFERANT' ? 'LieferantAp' : 'KundeAp'}_${person.code}`,
                mailAddress: theirs,
                displayName: name,
              },
            ]
          : []
        const files =
          title.includes('Rechnung') || title.includes('Angebot') || title.includes('Zeichnung') || r.chance(0.15)
            ? [`${title.replace(/[:/]/g, '')}.pdf`]
            : []
        const job = (jobState: string, errorMessages: string[] | null) => ({
          __typename: 'SaveSendMailJob',
          id: uuid(8, code),
          jobState,
          errorMessages,
          benutzerCode,
        })
        return {
          code,
          art: isDraft
            ? 'ENTWURF_HTML'
            : isIncoming
              ? r.chance(0.9)
                ? 'EINGEHEND_HTML'
                : 'EINGEHEND'
              : fromEnd === 2 || fromEnd === 3
                ? 'ENTWURF_HTML'
                : 'AUSGEHEND',
          betreff: isIncoming && r.chance(0.5) ? `AW: ${title}` : title,
          bodyHtml,
          body: bodyHtml.replace(/<[^>]+>/g, ' '),
          datum,
          insertTime: datum,
          from: isIncoming ? theirs : colleague.eMail,
          to: isIncoming ? colleague.eMail : theirs,
          toMailContacts: isIncoming ? '' : JSON.stringify(contacts),
          cc: r.chance(0.15) ? 'vertrieb@musterwerk.example' : '',
          bcc: '',
          ccMailContacts: '',
          bccMailContacts: '',
          benutzerCode,
          erstellerBenutzerCode: benutzerCode,
          prioritaet: 'NORMAL',
          ...about('eMail', subject),
          themenZuordnungen: r.chance(0.3) ? [get('topicSimple', r.int(1, 8))!] : [],
          anhaenge: files.map((dateiName) => ({
            __typename: 'EMailAnhang',
            code,
            dateiName,
            displayFilename: dateiName,
            eMailCode: code,
            benutzerCode,
            inlineAttachement: false,
            fileInfos: file(dateiName, code),
          })),
          saveSendMailJob:
            fromEnd === 2
              ? job('COMPLETED_WITH_ERROR', ['Das Postfach des Empfängers ist voll.'])
              : fromEnd === 3
                ? job('UNSTARTED', null)
                : null,
          ...(code === 20 && {
            bodyHtml: `${greeting}<table>${`<tr><td>${'Messwert '.repeat(20)}</td></tr>`.repeat(21_000)}</table>`,
            betreff: 'Protokoll mit 4 MB',
          }),
          ...(code === 21 && {
            betreff: 'Einladung an alle Kunden',
            art: 'AUSGEHEND',
            toMailContacts: '',
            to: Array.from({ length: 300 }, (_, place) => `gast${place}@kunde-${place}.example`).join(';'),
          }),
          ...(code === 22 && {
            betreff: '',
            body: '',
            bodyHtml: '',
            toMailContacts: '',
            to: '"Anna, Einkauf" <a@b.example>',
          }),
          ...(code === 23 && about('eMail', {})),
        }
      })
      .map((mail) => ({ ...mail, rewrittenBodyHtml: mail.bodyHtml })),
  )

  put('eMailSignature', [
    {
      id: uuid(9, 1),
      name: 'Standard',
      body: signature(
        '<span class="textmarke" data-item="benutzer.anzeigename" data-name="TEXTMARK.USER_DISPLAYNAME">Benutzer / Anzeigename</span>',
      ),
      bodyTextmarkenAufgeloest: signature('Musterwerk Vertrieb'),
    },
    {
      id: uuid(9, 2),
      name: 'Service',
      body: signature('Ihr Serviceteam', ' · Hotline 0511 1000-99'),
      bodyTextmarkenAufgeloest: signature('Ihr Serviceteam'),
    },
    {
      id: uuid(9, 3),
      name: 'Ohne Anschrift',
      body: '<p>Viele Grüße</p>',
      bodyTextmarkenAufgeloest: '<p>Viele Grüße</p>',
    },
  ])
}

// Service tickets in all states, with their solutions.
import type { Row } from '../store.ts'
import { ticketKinds, uuid } from './choices.ts'
import { type Kit, plusDays } from './kit.ts'
import { about, subjectsOf } from './subjects.ts'
import * as texts from './texts.ts'

/** The HTML of a mail from outside, with a tracking pixel and scripts. */
const fromMail = `<div style="font-family:Calibri"><table width="600"><tr><td bgcolor="#eeeeee"><font color="red">DRINGEND</font></td></tr></table><img src="https://zaehlpixel.example/1.gif" width="1" height="1"><script>document.title='angegriffen'</script><p onclick="document.title='angegriffen'">Die Maschine steht. Bitte um R&uuml;ckruf!</p></div>`

export function seedTickets(kit: Kit) {
  const { many: howMany, later, workingHours, get, all, file } = kit
  const { any } = subjectsOf(kit)

  later('ticket', (r) => {
    const sprints = all('sprint')
    return workingHours(r, howMany(500)).map((date, index, { length }): Row => {
      const nummer = 1001 + index
      const { title, sentences } = r.pick(texts.tickets)
      const [solution = '', ...problem] = sentences.map((sentence) => texts.vary(r, sentence)).reverse()
      const isDone = r.chance(index < length - 90 ? 0.96 : 0.25)
      const status1 = isDone ? 'ERLEDIGT' : r.pick(['OFFEN', 'OFFEN', 'IN_BEARBEITUNG', 'ZURUECKGESTELLT'])
      const subject = any(r, { suppliers: 0.05 })
      const person = get('contact', subject.contact)
      const attachment = {
        __typename: 'TicketAnhang',
        iD: uuid(7, nummer),
        supportID: uuid(6, nummer),
        lastModificationDate: date,
        benutzerCode: 1,
        fileInfos: file('Foto der Störung.jpg', nummer),
      }
      return {
        iD: uuid(6, nummer),
        nummer,
        titel: texts.vary(r, title),
        problembeschreibung:
          nummer === 1010
            ? fromMail
            : nummer === 1011
              ? 'Nur Text, zwei Zeilen:\r\n1 < 2 & 3 > 2'
              : `<p>${problem.reverse().join('</p><p>')}</p>`,
        loesungsText: isDone ? `<p>${solution}</p>` : '',
        status1,
        status2: isDone ? 'ERLEDIGT' : r.pick(['OFFEN', 'ERLEDIGT']),
        prioritaet: r.pick([-1, 0, 0, 0, 1]),
        creationDate: date,
        creationDateUTC: date,
        insertTime: date,
        lastModificationDate: date,
        wiedervorlage: plusDays(date, r.int(0, 14)),
        abschlussdatum: isDone ? plusDays(date, r.int(0, 9)) : null,
        benutzerCode: r.int(1, 11),
        bearbeiter1Code: r.chance(0.25) ? 1 : r.int(1, 11),
        bearbeiter2Code: r.chance(0.4) ? r.int(1, 11) : 0,
        ...about('ticket', subject),
        contactPerson: person?.anzeigename ?? '',
        ticketArtCode: r.int(1, ticketKinds.length),
        kategorie1Code: r.int(1, 3),
        kategorie2Code: r.int(60, 63),
        zeitbedarf: r.int(1, 16) / 2,
        zeitverbrauch: isDone ? r.int(1, 20) / 2 : 0,
        timeTrackingTotal: 0,
        ertrag: 0,
        sprintId: r.chance(0.3) ? r.pick(sprints).id : null,
        checklist: [70, 71].slice(0, r.int(0, 2)).map((lookupCode) => ({
          __typename: 'TicketChecklisteMark',
          code: nummer * 10 + (lookupCode % 10),
          lookupCode,
          date,
          benutzerCode: 1,
          ticketId: uuid(6, nummer),
        })),
        attachements: r.chance(0.25)
          ? [{ ...attachment, name: 'Foto der Störung.jpg', anzeigename: 'Foto der Störung.jpg' }]
          : [],
      }
    })
  })
}

// Documents of several classes, some with further files, and letters.
import type { Row } from '../store.ts'
import { documentClasses, uuid } from './choices.ts'
import type { Kit } from './kit.ts'
import { about, subjectsOf } from './subjects.ts'
import * as texts from './texts.ts'

const names: Record<string, string[]> = {
  '': [
    'Datenblatt {maschine}.pdf',
    'Preisliste {teil}.pdf',
    'Besprechungsprotokoll {woche}.docx',
    'Hallenplan {ort}.png',
    'Anfrage {maschine}.eml',
    'Messwerte {woche}.csv',
    'Hinweise {ort}.txt',
    'Foto {ort}.jpg',
  ],
  Prüfprotokoll: ['Prüfprotokoll {maschine}.pdf', 'Messprotokoll {teil}.pdf', 'Abnahme {maschine} {woche}.pdf'],
  'Technische Zeichnung': [
    'Zeichnung {maschine}.pdf',
    'Zeichnung {teil}.pdf',
    'Aufstellplan {ort}.pdf',
    'Grundriss {ort}.png',
  ],
  Verträge: ['Rahmenvertrag {woche}.pdf', 'Wartungsvertrag {maschine}.docx', 'Geheimhaltung.pdf'],
  Fotodokumentation: ['Foto {maschine}.jpg', 'Schaden {teil}.jpg', 'Montage {ort}.jpg'],
}

/** Problems that occur with real files. */
const broken: [string, Row][] = [
  ['Gelöschte Datei.pdf', { exists: false }],
  ['Rechnung, in Wahrheit kein PDF.pdf', {}],
  ['Scan leer.pdf', {}],
  ['Handbuch mit 200 Seiten.pdf', {}],
  ['Verknüpfung.pdf', { fspUrl: "javascript:document.title='angegriffen'" }],
  [`${'Sehr langer Dateiname mit "Anführungszeichen" & mehr – '.repeat(4)}.pdf`, {}],
]

export function seedDocuments(kit: Kit) {
  const { many: howMany, later, workingHours, get, file } = kit
  const { any } = subjectsOf(kit)

  later('document', (r) => {
    let last = 0
    return workingHours(r, howMany(600)).flatMap((datum, index) => {
      const code = ++last
      const infofensterName = r.chance(0.4) ? '' : r.pick(documentClasses)
      const [oddName, odd] = broken[index - 20] ?? []
      const fileName = oddName ?? texts.vary(r, r.pick(names[infofensterName]!))
      const benutzerCode = r.int(1, 11)
      const filed = {
        infofensterName: oddName ? '' : infofensterName,
        datum,
        insertTime: datum,
        lastModificationDate: datum,
        benutzerCode,
        createdByUserCode: benutzerCode,
        ...about('document', any(r, { projects: 0.5 })),
        themenZuordnungen: r.chance(0.4) ? [get('topicSimple', r.int(1, 8))!] : [],
      }
      const document = (number: number, name: string, more: Row): Row => {
        const fileInfos = file(name, number, number === code ? odd : undefined)
        return {
          ...filed,
          code: number,
          notiz: name.replace(/\.\w+$/, ''),
          name,
          dateiPfad: name,
          notizHtml: r.chance(0.3) ? `<p>${texts.vary(r, 'Geprüft von {leute}, gültig bis {woche}.')}</p>` : '',
          fileInfos,
          thumbnail: /\.(jpg|png)$/.test(name)
            ? { __typename: 'Thumbnail', id: uuid(5, number), objectCode: number, filename: name, fileInfos }
            : null,
          ...more,
        }
      }
      const isLink = index % 97 === 50
      const children = !odd && !isLink && r.chance(0.06) ? [++last, ++last] : []
      return [
        document(code, fileName, {
          documentParentCode: 0,
          ...(isLink && {
            dateiPfad: 'https://www.musterwerk.example/datenblatt',
            notiz: 'Datenblatt im Netz',
            fileInfos: null,
            thumbnail: null,
          }),
        }),
        ...children.map((number) =>
          document(number, texts.vary(r, r.pick(names[infofensterName]!)), { documentParentCode: code }),
        ),
      ]
    })
  })

  later('letter', (r) =>
    workingHours(r, howMany(150)).map((datum, index) => {
      const code = index + 1
      const notiz = texts.vary(
        r,
        r.pick([
          'Auftragsbestätigung {maschine}',
          'Mahnung, erste Stufe',
          'Einladung zur Hausmesse',
          'Kündigung Wartung {maschine}',
          'Angebot {maschine}',
          'Dank für das Gespräch',
          'Preisanpassung ab {woche}',
        ]),
      )
      const name = `${notiz}.${r.chance(0.7) ? 'docx' : 'pdf'}`
      const creator = r.int(1, 11)
      return {
        code,
        notiz,
        datum,
        insertTime: datum,
        lastModificationDate: datum,
        benutzerCode: creator,
        erstellerBenutzerCode: creator,
        ...about('letter', any(r, { projects: 0.5 })),
        dateiPfad: name,
        inhalt: '',
        gesperrt: false,
        themenZuordnungen: r.chance(0.3) ? [get('topicSimple', r.int(1, 8))!] : [],
        fileInfos: file(name, code),
      }
    }),
  )
}

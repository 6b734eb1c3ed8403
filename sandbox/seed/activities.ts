// Notes, call memos, tasks and checklists.
import type { Row } from '../store.ts'
import { type Kit, plusDays, seedKit } from './kit.ts'
import { about, subjectsOf } from './subjects.ts'
import * as texts from './texts.ts'

const { many } = seedKit

/** Pasted text with several kinds of attacks. */
const hostile = `<p>Siehe Webseite des Kunden:</p><img src="x" onerror="document.title='angegriffen'"><script>document.title='angegriffen'</script><a href="javascript:document.title='angegriffen'">Preisliste</a><p style="position:fixed;inset:0">Angebot folgt.</p>`
const endless = `<h2>Lastenheft</h2>${many(400, (n) => ({ n }))
  .map(
    ({ n }) =>
      `<p><b>${n}.</b> Die Anlage muss an allen Übergabestellen auch bei einem Ausfall des Leitrechners weiterlaufen, Meldungen speichern und später nachliefern. Die Abnahme erfolgt im Beisein beider Seiten.</p>`,
  )
  .join('')}`

export function seedActivities(kit: Kit) {
  const { many: howMany, later, workingHours, get, file } = kit
  const { any } = subjectsOf(kit)
  const topic = (code: number) => (code ? [get('topicSimple', code)!] : [])
  const attachment = (__typename: string, code: number, name: string, datum: string, benutzerCode: number): Row => ({
    __typename,
    code,
    filename: name,
    datum,
    benutzerCode,
    fileInfos: file(name, code),
  })
  const files = [
    'Übersichtszeichnung.pdf',
    'Foto vom Aufstellort.jpg',
    'Hallenplan.png',
    'Protokoll.docx',
    'Anfrage.eml',
    'Messwerte.csv',
    'Hinweise.txt',
  ]

  later('note', (r) =>
    workingHours(r, howMany(600)).map((datum, index) => {
      const code = index + 1
      const { title, text } = texts.write(r, texts.notes)
      const benutzerCode = r.int(1, 11)
      return {
        code,
        titel: title,
        notizText: text,
        datum,
        bErstellt: datum,
        insertTime: datum,
        modificationDate: datum,
        benutzerCode,
        bCode: benutzerCode,
        ...about('note', any(r)),
        parentCode: 0,
        themenZuordnungen: topic(r.chance(0.6) ? r.int(1, 8) : 0),
        anhaenge: r.chance(0.2) ? [attachment('NotizAnhang', code, r.pick(files), datum, benutzerCode)] : [],
        ...(code === 11 && { notizText: endless, titel: 'Lastenheft des Kunden '.repeat(12).trim() }),
        ...(code === 12 && { notizText: hostile, titel: 'Hinweis <b>aus dem Netz</b>' }),
        ...(code === 13 && about('note', {})),
      }
    }),
  )

  later('callMemo', (r) =>
    workingHours(r, howMany(400)).map((datum, index) => {
      const { title, text } = texts.write(r, texts.calls)
      const benutzerCode = r.int(1, 11)
      return {
        code: index + 1,
        titel: title,
        notiz: text,
        datum,
        creationDate: datum,
        insertTime: datum,
        beginTime: datum,
        endTime: new Date(Date.parse(datum) + r.int(2, 25) * 60_000).toISOString(),
        benutzerCode,
        erstellerBenutzerCode: benutzerCode,
        createdByUserCode: benutzerCode,
        ...about('callMemo', any(r)),
        parentCode: 0,
        status: r.pick(['OFFEN', 'ERLEDIGT']),
        themenZuordnungen: topic(r.chance(0.5) ? r.int(1, 8) : 0),
        anhaenge: [],
        userRightsCanUpdate: true,
        userRightsCanDelete: true,
      }
    }),
  )

  later('task', (r) =>
    workingHours(r, howMany(400)).map((datum, index, { length }) => {
      const code = index + 1
      const { title, text } = texts.write(r, texts.tasks)
      // Most of the older tasks are done.
      const isDone = r.chance(index < length - 80 ? 0.9 : 0.2)
      const isRead = isDone || r.chance(0.7)
      const creator = r.int(1, 11)
      const benutzerCode = r.chance(0.4) ? creator : r.chance(0.2) ? 1 : r.int(1, 11)
      const end = plusDays(datum, r.int(0, 21))
      return {
        code,
        titel: title,
        notiz: text,
        datum,
        bErstellt: datum,
        insertTime: datum,
        enddatum: end,
        erinnernDate: r.chance(0.3) ? end : null,
        benutzerCode,
        bCode: creator,
        ...about('task', any(r)),
        status: isDone ? 'ERLEDIGT' : r.pick(['OFFEN', 'OFFEN', 'IN_BEARBEITUNG', 'WARTET', 'ZURUECK_GESTELLT']),
        erledigt: isDone ? -1 : 0,
        erledigtNotiz: '',
        // Low, normal, high; plus ten while the task is unread.
        prioritaet: r.pick([0, 1, 1, 1, 2]) + (isRead ? 0 : 10),
        gelesen: isRead,
        zeitbedarf: r.int(1, 16) / 8,
        stunden: 0,
        parentCode: 0,
        themenZuordnungen: topic(r.chance(0.4) ? r.int(1, 8) : 0),
        anhaenge: r.chance(0.2) ? [attachment('AufgabeAnhang', code, r.pick(files), datum, benutzerCode)] : [],
      }
    }),
  )

  later('checkList', (r) =>
    workingHours(r, howMany(60)).map((datum, index) => {
      const code = index + 1
      return {
        code,
        titel: texts.vary(
          r,
          r.pick(['Abnahme {maschine}', 'Übergabe in {ort}', 'Montagevorbereitung', 'Messeauftritt', 'Einarbeitung']),
        ),
        notiz: '',
        datum,
        benutzerCode: r.int(1, 11),
        ...about('checkList', any(r, { projects: 0.8 })),
        done: r.chance(0.4),
        mustervorlage: false,
        themenZuordnungen: [],
        positionen: ['Vor der Übergabe', 'Unterlagen vollständig', 'Probelauf bestanden', 'Einweisung erfolgt'].map(
          (name, place) => {
            const checked = place > 0 && r.chance(0.6)
            return {
              __typename: 'ChecklistePosition',
              code: code * 10 + place,
              checklisteCode: code,
              art: place ? 'DEFAULT' : 'HEADLINE',
              name,
              nummer: place + 1,
              positionsNummer: place || null,
              checked,
              benutzerCodeGeplant: place && r.chance(0.7) ? r.int(1, 11) : 0,
              benutzerCodeErledigt: checked ? r.int(1, 11) : 0,
              datumErledigt: checked ? datum : null,
            }
          },
        ),
      }
    }),
  )

  later('visitationReport', (r) =>
    workingHours(r, howMany(80)).map((datum, index) => {
      const { title, html } = texts.write(r, texts.notes)
      return {
        code: index + 1,
        thema: title,
        notiz: html,
        creationDate: datum,
        uhrzeitVon: datum,
        uhrzeitBis: new Date(Date.parse(datum) + r.int(1, 4) * 36e5).toISOString(),
        benutzerCode: r.int(1, 11),
        ort: 'Beim Kunden',
        fileInfos: index % 7 === 3 ? file(`Besuchsbericht ${index}.pdf`, index) : null,
        ...about('visitationReport', any(r)),
        gespraechspunkte: ['Bestand und Wartung', 'Erweiterung', 'Nächster Termin'].map((thema, place) => ({
          __typename: 'Gespraechspunkt',
          code: (index + 1) * 10 + place,
          art: 0,
          pozNr: place + 1,
          thema,
          erledigung: r.pick(['Angebot folgt', 'Besprochen', 'Unterlagen nachreichen']),
        })),
      }
    }),
  )
}

// Comments and changes of the latest records.
import { objectTypeOf } from '../history.ts'
import { keyOf } from '../model.ts'
import type { Row } from '../store.ts'
import { uuid } from './choices.ts'
import type { Kit } from './kit.ts'
import * as texts from './texts.ts'

const remarks = [
  'Kunde ist informiert.',
  '@(Daniela Huber)[user:1] kannst du bitte draufschauen?',
  'Ich übernehme das am {tag}.',
  'Ersatzteil <b>{teil}</b> ist bestellt, kommt {woche}.',
  'Habe mit {leute} telefoniert, alles klar.',
  '<p>Zwei Punkte sind offen:</p><ul><li>Termin bestätigen</li><li>{teil} prüfen</li></ul>',
]
const subjects: [entity: string, field: string, from: string, to: string][] = [
  ['ticket', 'Status1', 'Offen', 'In Bearbeitung'],
  ['task', 'Status', 'Offen', 'In Bearbeitung'],
  ['note', 'Titel', 'Notiz', 'Besprechung'],
  ['callMemo', 'Status', 'Offen', 'Erledigt'],
  ['appointment', 'Ort', 'Hannover', 'Kassel'],
  ['salesOpportunities', 'Tendenz', 'DEFAULT', 'UP'],
  ['project', 'Etat', '50000', '65000'],
  ['customer', 'Kreditlimit', '10000', '25000'],
]

export function seedHistory({ later, all, get }: Kit) {
  const start = new Date().toISOString()
  /**
   * The latest records of each kind, with a time after their creation. Excludes records that were created while the
   * server runs.
   */
  const latest = () =>
    subjects.flatMap(([entity, ...change], kind) =>
      all(entity)
        .slice(-60)
        .filter(({ insertTime }) => String(insertTime) < start)
        .map((row, index) => ({
          number: kind * 1000 + index,
          change,
          about: { objectType: objectTypeOf(entity, row), objectId: String(row[keyOf(entity)]) },
          after: (minutes: number) => new Date(Date.parse(String(row.insertTime)) + minutes * 60_000).toISOString(),
        })),
    )
  // The comments that the notifications are about.
  const mentions = () =>
    all('notification')
      .filter(({ parentObjectCode }) => parentObjectCode !== 999_999)
      .map(
        ({ parentObjectType, parentObjectCode, insertTime, fromUserCode }, index): Row => ({
          id: uuid(40, index),
          objectType: parentObjectType,
          objectId: String(parentObjectCode),
          creationDate: insertTime,
          userCode: fromUserCode,
          user: get('user', Number(fromUserCode)),
          text: remarks[1],
        }),
      )
  later('commentEvent', (r) => [
    ...mentions(),
    ...latest().flatMap(({ number, about, after }): Row[] =>
      Array.from({ length: r.int(0, 3) }, (_, place) => {
        const userCode = r.int(2, 11)
        return {
          id: uuid(20 + place, number),
          ...about,
          creationDate: after(10 + place * 7),
          userCode,
          user: get('user', userCode),
          text: texts.vary(r, r.pick(remarks)),
        }
      }),
    ),
  ])
  later('changeEvent', (r) =>
    latest().flatMap(({ number, about, after, change: [propertyName, oldValue, newValue] }): Row[] => {
      const userCode = r.int(1, 11)
      const changes = [{ __typename: 'ChangeEventChangeInfo', propertyName, oldValue, newValue }]
      return r.chance(0.6)
        ? [{ id: uuid(30, number), ...about, creationDate: after(5), userCode, user: get('user', userCode), changes }]
        : []
    }),
  )
}

// Projects with sub-projects, steps and access groups.
import { leavesOf, projectCategories, projectGroups } from './baseData.ts'
import { type Kit, seedKit } from './kit.ts'
import * as texts from './texts.ts'
import * as words from './words.ts'

const { many, words: list } = seedKit
const steps = list('Aufmaß, Konstruktion, Freigabe, Fertigung, Montage, Inbetriebnahme, Schulung')

export function seedProjects({ customers, many: howMany, day, later, names, get, all, pointing }: Kit) {
  const groups = names('projectAccessGroup', 'Geschäftsführung', 'Service', 'Vertrieb', 'Konstruktion')
  groups.forEach((group, index) => {
    group.users = [1, 2, 3].map((place) => get('user', index * 3 + place)).filter(Boolean)
  })

  const contactOfSupplier = (code: unknown) =>
    pointing('contact', 'geschaeftspartnerCode', code as number).find(({ sdObjType }) => sdObjType === 'LIEFERANT')
      ?.code

  later('project', (r) =>
    many(howMany(300), (code) => {
      // Every fifth project is a sub-project of the previous one and has the same customer.
      const parent = code % 5 === 0 ? code - 1 : 0
      const kundenCode = 1 + (((parent || code) * 7) % customers)
      const [person] = pointing('contact', 'geschaeftspartnerCode', kundenCode)
      const start = -r.int(0, 600)
      const length = r.int(30, 400)
      const access = groups.filter(() => r.chance(0.5))
      return {
        code,
        nummer: `P${10000 + code}`,
        name: parent
          ? `${r.pick(steps)}, Abschnitt ${r.int(2, 4)}`
          : texts.vary(r, `${r.pick(words.projectKinds)} {maschine}, {ort}`),
        notiz: r.chance(0.3) ? 'Zufahrt nur über Tor 3, Anmeldung am Vortag.' : '',
        kundenCode,
        kundenApCode: person?.code,
        lieferantenCode: r.chance(0.3) ? r.int(1, all('supplier').length) : 0,
        parentProjektCode: parent,
        grCode: r.pick(leavesOf(projectGroups)),
        projektArtCode: r.int(50, 53),
        projektStatusCode: r.chance(0.05) ? null : r.pick([1, 2, 2, 2, 3]),
        kostenStellenCode: r.int(1, 4),
        bCode: r.int(1, 11),
        projektLeiterInternCode: r.int(1, 11),
        etat: r.int(5, 500) * 1000,
        sperrungFremdleistung: 0,
        vonDatum: day(start),
        bisDatum: day(start + length),
        anfangDatum: day(start + 14),
        endeDatum: day(start + length - 7),
        dokumentverzeichnis: `\\\\server\\projekte\\P${10000 + code}`,
        projectAccessGroups: access,
        categoriesAssigned: r.chance(0.4)
          ? [{ __typename: 'KategorieZuordnung', markCode: code, ...r.pick(projectCategories) }]
          : [],
        projectSubDirectories: ['Angebote', 'Zeichnungen', 'Fotos'].map((name, index) => ({
          __typename: 'SubDirectoryTemplateItem',
          code: index + 1,
          name,
        })),
        ...(code === 1 && {
          postIt: {
            __typename: 'PostIt',
            code: 1,
            datum: day(-3),
            objType: 'PROJEKT',
            objCode: 1,
            body: 'Kran nur bis 16 Uhr!',
            userCode: 2,
          },
        }),
      }
    }).map((project) => ({ ...project, lieferantenApCode: contactOfSupplier(project.lieferantenCode) })),
  )
  later('projectProcess', (r) =>
    all('project').flatMap(({ code, vonDatum }) =>
      (code as number) % 2
        ? steps.slice(0, 3 + ((code as number) % 5)).map((vorgang, index) => ({
            code: (code as number) * 10 + index,
            projektCode: code,
            index,
            nummer: index + 1,
            vorgang,
            art: index === 3 ? 'MEILENSTEIN' : 'VORGANG',
            ueberbuchenMoeglich: index === 2,
            dauer: r.int(1, 20),
            planungsAnzahl: r.int(1, 20),
            jahr: Number(String(vonDatum).slice(0, 4)),
            startDatum: vonDatum,
            abgeschlossen: index === 0,
            bCode: r.int(1, 11),
            benutzer: get('user', r.int(1, 11)),
          }))
        : [],
    ),
  )
}

// E-mail templates in two languages, text modules and Word templates.
import type { Row } from '../store.ts'
import { documentClasses, uuid } from './choices.ts'
import type { Kit } from './kit.ts'

/** A text mark: the server's field with the text key of its label. */
const mark = (accessor: string, label: string, text: string) =>
  `<span class="textmarke" data-item="${accessor}" data-name="TEXTMARK.${label}">${text}</span>`

const salutation = mark('Anrede', 'CONTACT_SALUTATION', 'Kontakt / Anrede')
const project = mark('projekt.name', 'PROJECT_DESCRIPTION', 'Projekt / Bezeichnung')
const user = mark('benutzer.anzeigename', 'USER_DISPLAYNAME', 'Benutzer / Anzeigename')
const ticket = mark('ticket.nummer', 'TICKET_NUMBER', 'Ticket / Nummer')
const title = mark('ticket.titel', 'TICKET_TITLE', 'Ticket / Titel')
const date = mark('appointment.date', 'APPOINTMENT_DATE', 'Termin / Datum')
const place = mark('appointment.city', 'APPOINTMENT_LOCATION', 'Termin / Ort')

type Text = [subject: string, body: string]
type Template = { name: string; kind: string; group: number; texts: [german: Text, english?: Text] }
const templates: Template[] = [
  {
    name: 'Allgemeines Anschreiben',
    kind: 'KEINE',
    group: 1,
    texts: [
      [`Ihr Projekt ${project}`, `<p>${salutation},</p><p>es geht um Ihr Projekt <b>${project}</b>.</p>`],
      [`Your project ${project}`, `<p>${salutation},</p><p>this is about your project <b>${project}</b>.</p>`],
    ],
  },
  {
    name: 'Angebot verschicken',
    kind: 'OFFER',
    group: 1,
    texts: [
      [
        'Unser Angebot',
        `<p>${salutation},</p><p>im Anhang finden Sie unser Angebot. Bei Fragen hilft Ihnen ${user}.</p>`,
      ],
      ['Our offer', `<p>${salutation},</p><p>please find our offer attached. ${user} will be glad to help you.</p>`],
    ],
  },
  {
    name: 'Ticket: Eingang bestätigen',
    kind: 'TICKET',
    group: 2,
    texts: [
      [
        `Ihre Meldung ${ticket}`,
        `<p>${salutation},</p><p>Ihre Meldung „${title}“ ist bei uns unter der Nummer ${ticket} angekommen.</p>`,
      ],
      [
        `Your message ${ticket}`,
        `<p>${salutation},</p><p>we have received your message “${title}” as number ${ticket}.</p>`,
      ],
    ],
  },
  {
    name: 'Ticket: gelöst',
    kind: 'TICKET',
    group: 2,
    texts: [
      [
        'Ihre Meldung ist erledigt',
        `<p>${salutation},</p><p>zu ${ticket}: ${mark('ticket.loesungsText', 'TICKET_SOLUTION', 'Ticket / Lösung')}</p>`,
      ],
    ],
  },
  {
    name: 'Termin bestätigen',
    kind: 'APPOINTMENT_NOTIFICATION',
    group: 2,
    texts: [
      [`Termin am ${date}`, `<p>${salutation},</p><p>wir sehen uns am ${date} in ${place}.</p>`],
      [`Appointment on ${date}`, `<p>${salutation},</p><p>we will meet on ${date} in ${place}.</p>`],
    ],
  },
  ...(
    [
      ['BOOKING', 'Auftragsbestätigung', 'unsere Auftragsbestätigung', 'our order confirmation'],
      ['DELIVERY_NOTE', 'Lieferschein', 'unseren Lieferschein', 'our delivery note'],
      ['INVOICE', 'Rechnung', 'unsere Rechnung', 'our invoice'],
      ['ORDER', 'Bestellung', 'unsere Bestellung', 'our order'],
      ['INQUIRY', 'Anfrage', 'unsere Anfrage', 'our request'],
      ['ERP_OBJECTS', 'Beleg', 'unseren Beleg', 'our document'],
    ] as const
  ).map(
    ([kind, name, german, english]): Template => ({
      name: `${name} verschicken`,
      kind,
      group: 1,
      texts: [
        [name, `<p>${salutation},</p><p>im Anhang finden Sie ${german}.</p>`],
        [english.replace('our', 'Our'), `<p>${salutation},</p><p>please find ${english} attached.</p>`],
      ],
    }),
  ),
]

export function seedTemplates({ put, file }: Kit) {
  put(
    'eMailTemplateGroup',
    ['Vertrieb', 'Service'].map((name, index) => ({ id: uuid(10, index + 1), name })),
  )
  put(
    'eMailTemplate',
    templates.flatMap(({ name, kind, group, texts }, index) =>
      texts.flatMap((text, languageCode) =>
        text
          ? [
              {
                id: uuid(11, index * 10 + languageCode),
                name,
                betreff: text[0],
                body: text[1],
                vorlagenArt: kind,
                groupId: uuid(10, group),
                parentId: languageCode ? uuid(11, index * 10) : null,
                languageCode,
                signaturId: uuid(9, group),
                signaturMode: 'VORLAGE',
                anhaenge:
                  kind === 'OFFER' && !languageCode
                    ? [
                        {
                          __typename: 'EMailVorlageAnhang',
                          id: uuid(12, index),
                          vorlagenId: uuid(11, index * 10),
                          dateiname: 'Lieferbedingungen.pdf',
                          name: 'Lieferbedingungen.pdf',
                          fileInfos: file('Lieferbedingungen.pdf', index),
                        },
                      ]
                    : [],
              },
            ]
          : [],
      ),
    ),
  )

  const groups = ['Angebote', 'Lieferung', 'Höflichkeiten'].map((name, index) => ({
    code: index + 1,
    name,
    index,
    level: 0,
  }))
  put('textBuildingBlockGroup', groups)
  put(
    'textBuildingBlock',
    (
      [
        ['Bindefrist', 1, 'An dieses Angebot halten wir uns <b>30 Tage</b> gebunden.'],
        [
          'Zahlungsplan',
          1,
          '<table border="1"><tr><td>30 %</td><td>bei Bestellung</td></tr><tr><td>60 %</td><td>bei Lieferung</td></tr><tr><td>10 %</td><td>nach Abnahme</td></tr></table>',
        ],
        ['Lieferzeit', 2, 'Die Lieferzeit beträgt etwa sechs Wochen ab Klärung aller technischen Fragen.'],
        ['Anlieferung', 2, 'Bitte halten Sie am Liefertag einen Stapler bereit.'],
        ['Dank', 3, 'Vielen Dank für Ihr Vertrauen.'],
        ['Feiertage', 3, 'Zwischen den Feiertagen ist unser Service unter 0511 1000-99 erreichbar.'],
      ] as const
    ).map(([name, group, text], index) => ({
      code: index + 1,
      name,
      text: text.replace(/<[^>]+>/g, ''),
      rtfText: `<p>${text}</p>`,
      grCode: group,
    })),
  )

  const word = (
    entity: string,
    groupEntity: string,
    groups: [name: string, files: string[], documentClass?: string][],
  ) => {
    let code = 0
    const rows = groups.flatMap(([groupName, files], index) => {
      const templateGroup = { __typename: 'TemplateGroup', code: index + 1, name: groupName }
      return files.map((given): Row => {
        const [name, type = 'docx'] = given.split('.') as [string, string?]
        const templateFilename = `${name}.${type}`
        return {
          code: ++code,
          body: name,
          title: name,
          templateFilename,
          groupCode: index + 1,
          serialLetter: name.startsWith('Serien'),
          templateGroup,
          settings: null,
          fileInfos: file(templateFilename, code),
        }
      })
    })
    const stored = put(entity, rows)
    put(
      groupEntity,
      groups.map(([name, , documentClass], index) => ({
        code: index + 1,
        name,
        ...(documentClass && { documentClass }),
        groupIndex: index,
        templates: stored.filter(({ groupCode }) => groupCode === index + 1),
      })),
    )
  }
  word('wordLetterTemplate', 'letterTemplateGroup', [
    ['Kunden', ['Brief mit Fensteranschrift', 'Auftragsbestätigung', 'Serienbrief Hausmesse']],
    ['Mahnwesen', ['Zahlungserinnerung', 'Letzte Mahnung']],
  ])
  word('wordDocumentTemplate', 'documentTemplateGroup', [
    ['Technik', ['Prüfprotokoll', 'Abnahmeprotokoll.pdf', 'Montagebericht']],
    ['Verträge', ['Wartungsvertrag', 'Geheimhaltungsvereinbarung']],
    ...documentClasses.map((name): [string, string[], string] => ['Vorlagen', [`${name} mit Deckblatt`], name]),
  ])
}

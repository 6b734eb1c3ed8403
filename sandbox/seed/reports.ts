// The report templates for printing documents.
import type { Kit } from './kit.ts'

/** The templates of each kind of document. Offers and contracts share those of ANGEBOT_AUFTRAG. */
const forms: Record<string, string[]> = {
  ANGEBOT_AUFTRAG: ['Angebot Standard', 'Angebot mit Bildern'],
  AUFTRAG: ['Auftragsbestätigung'],
  KALKULATION: ['Kalkulation intern'],
  RECHNUNG: ['Rechnung Standard', 'Rechnung Ausland', 'Rechnungsliste'],
  LIEFERSCHEIN: ['Lieferschein Standard', 'Packzettel'],
  BESTELLUNG: ['Bestellung Standard'],
  BEDARF: ['Bedarfsmitteilung'],
  EINGANGSLIEFERSCHEIN: ['Wareneingangsbeleg'],
}

export function seedReports({ put }: Kit) {
  const reports = Object.entries(forms).flatMap(([bzObjType, names]) =>
    names.map((notiz, index) => ({ bzObjType, notiz, standardReport: index === 0 })),
  )
  put(
    'report',
    reports.map((report, index) => ({
      code: index + 1,
      // Lists use another report format.
      reportFileName: `${report.notiz}.${report.notiz.endsWith('liste') ? 'rdl' : 'rpt'}`,
      reportOptions: ['Mit Rabattspalte', 'Ohne Einzelpreise'].map((displayname, option) => ({
        __typename: 'ReportOption',
        optionId: option + 1,
        displayname,
        fullname: displayname,
        visibleForBzObjectType: report.bzObjType,
      })),
      ...report,
    })),
  )
}

import {
  ArrowDownLeft,
  ArrowUpRight,
  Calculator,
  Calendar,
  ClipboardList,
  File,
  FileCheck,
  FileText,
  FolderKanban,
  LifeBuoy,
  ListChecks,
  type LucideIcon,
  Mail,
  NotebookText,
  Phone,
  Receipt,
  ShoppingCart,
  StickyNote,
  Truck,
} from 'lucide-react'
import type { TextKey } from '../i18n/texts.ts'
import type { filedKinds } from '../model/entities/history.ts'
import type { recordKinds } from '../model/kinds.ts'
import type { ObjectType } from '../model/objectTypes.ts'

interface ActivityKind {
  title: TextKey
  Icon: LucideIcon
}

type FiledType = (typeof recordKinds)[(typeof filedKinds)[number]]['objectType']

/** The records that can belong to a customer, supplier or project, by the server's type. */
const kinds: Record<Exclude<FiledType, 'REISEKOSTENABRECHNUNG'>, ActivityKind> = {
  E_MAIL: { title: 'COMMON.EMAIL', Icon: Mail },
  BRIEF: { title: 'COMMON.LETTER', Icon: FileText },
  TICKET: { title: 'COMMON.TICKET', Icon: LifeBuoy },
  CHECKLISTEN: { title: 'COMMON.CHECKLIST', Icon: ClipboardList },
  NOTIZ: { title: 'COMMON.NOTE', Icon: StickyNote },
  TERMIN: { title: 'COMMON.APPOINTMENT', Icon: Calendar },
  PROJEKT: { title: 'COMMON.PROJECT', Icon: FolderKanban },
  DOKUMENT: { title: 'COMMON.DOCUMENT', Icon: File },
  BESUCHSBERICHT: { title: 'COMMON.VISITATIONREPORT', Icon: NotebookText },
  BESTELLUNG: { title: 'COMMON.ORDER', Icon: ShoppingCart },
  AUFTRAG: { title: 'COMMON.CONTRACT', Icon: FileCheck },
  LIEFERSCHEIN: { title: 'COMMON.DELIVERYNOTE', Icon: Truck },
  RECHNUNG: { title: 'COMMON.INVOICE', Icon: Receipt },
  KALKULATION: { title: 'COMMON.CALCULATION', Icon: Calculator },
  ANGEBOT: { title: 'COMMON.OFFER', Icon: FileText },
  AUFGABE: { title: 'COMMON.TASK', Icon: ListChecks },
  EINGANGSLIEFERSCHEIN: { title: 'COMMON.INBOUNDDELIVERYNOTE', Icon: Truck },
  BEDARFSANFORDERUNG: { title: 'COMMON.REQUISITION', Icon: ShoppingCart },
  RECHNUNGSEINGAENGE: { title: 'COMMON.INBOUNDINVOICE', Icon: Receipt },
  TELEFONAT: { title: 'COMMON.CALLMEMO', Icon: Phone },
}
/** Travel expenses have neither an icon nor a filter: few are filed. */
export const activityKinds: Partial<Record<ObjectType, ActivityKind>> = kinds

export const mailDirections = {
  incoming: { title: 'COMMON.EMAIL_INCOMING', Icon: ArrowDownLeft },
  outgoing: { title: 'COMMON.EMAIL_OUTGOING', Icon: ArrowUpRight },
} satisfies Record<string, ActivityKind>

import {
  ArrowDownLeft,
  ArrowUpRight,
  Calculator,
  Calendar,
  ClipboardList,
  File,
  FileCheck,
  FilePen,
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
import { recordKinds } from '../model/kinds.ts'
import type { ObjectType } from '../model/server/objectTypeNames.ts'

interface ActivityKind {
  title: TextKey
  Icon: LucideIcon
}

/**
 * The icons of records that can belong to a customer, supplier or project. Travel expenses have none, because few are
 * filed.
 */
const icons: Record<Exclude<(typeof filedKinds)[number], 'travelExpenses'>, LucideIcon> = {
  eMail: Mail,
  letter: FileText,
  ticket: LifeBuoy,
  checkList: ClipboardList,
  note: StickyNote,
  appointment: Calendar,
  project: FolderKanban,
  document: File,
  visitationReport: NotebookText,
  order: ShoppingCart,
  contract: FileCheck,
  deliveryNote: Truck,
  invoice: Receipt,
  calculation: Calculator,
  offer: FileText,
  task: ListChecks,
  inboundDeliveryNote: Truck,
  demand: ShoppingCart,
  inboundInvoice: Receipt,
  callMemo: Phone,
}

/** The same kinds by the server's type. */
export const activityKinds: Partial<Record<ObjectType, ActivityKind>> = Object.fromEntries(
  Object.entries(icons).map(([entity, Icon]) => [
    recordKinds[entity as keyof typeof icons].objectType,
    { title: `COMMON.${entity.toUpperCase()}` as TextKey, Icon },
  ]),
)

export const mailDirections = {
  incoming: { title: 'COMMON.EMAIL_INCOMING', Icon: ArrowDownLeft },
  outgoing: { title: 'COMMON.EMAIL_OUTGOING', Icon: ArrowUpRight },
  draft: { title: 'EMAIL.STATUSES.draft', Icon: FilePen },
} satisfies Record<string, ActivityKind>

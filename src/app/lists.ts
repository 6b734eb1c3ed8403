import { listScreen } from '../lists/listScreen.tsx'
import type { Screens } from '../ui/screens.tsx'

/** The list of each entity. */
export const lists: Screens['lists'] = {
  customer: listScreen(() => import('../lists/crm/customers.tsx')),
  supplier: listScreen(() => import('../lists/crm/suppliers.tsx')),
  note: listScreen(() => import('../lists/activities/notes.tsx')),
  callMemo: listScreen(() => import('../lists/activities/callMemos.tsx')),
  task: listScreen(() => import('../lists/activities/tasks.tsx')),
  ticket: listScreen(() => import('../lists/activities/tickets.tsx')),
  checkList: listScreen(() => import('../lists/activities/checkLists.tsx')),
  appointment: listScreen(() => import('../lists/activities/appointments.tsx')),
  document: listScreen(() => import('../lists/documents/documents.tsx')),
  letter: listScreen(() => import('../lists/documents/letters.tsx')),
}

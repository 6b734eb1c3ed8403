import { FolderOpen } from 'lucide-react'
import { use } from 'react'
import { useActivePathname } from '../../core/tenant.tsx'
import { useT } from '../../i18n/texts.ts'
import type { InputAction } from '../../ui/fields/FieldTrail.tsx'
import { useScreens } from '../../ui/screens/screens.tsx'
import { PlaceholderContext } from '../fields/binding.tsx'

const labels = {
  customer: 'OPEN.FILE.CUSTOMER',
  supplier: 'OPEN.FILE.SUPPLIER',
  project: 'OPEN.FILE.PROJECT',
} as const

/** Where records are read first, a field leads to all that is known of whom it names, beside the page. */
export function useOpenFileAction(
  entity: keyof typeof labels,
  id: number | string | null | undefined,
): InputAction[] | undefined {
  const t = useT()
  const { activePathname } = useActivePathname()
  const isReadFirst = !!use(PlaceholderContext)
  const path = useScreens().recordPath(entity, id ?? 0)
  if (!isReadFirst || !id || !path || `${activePathname}/`.includes(`${path}/`)) return undefined
  return [{ href: path, target: '_blank', IconComponent: FolderOpen, title: t(labels[entity]) }]
}

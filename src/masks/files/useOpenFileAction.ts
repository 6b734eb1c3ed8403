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

/** In previews: a link from a field to the page of its record, in a new tab. */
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

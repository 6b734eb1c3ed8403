import { useGroups } from '../../pickers/GroupPicker.tsx'
import type { CellProps } from '../../tables/columns.ts'

/** Articles contain only the number of their group, so the cell looks up its name. */
export const ArticleGroupCell = ({ value }: CellProps<number | string>) =>
  useGroups('articleGroup')?.find(({ id }) => id === Number(value))?.name ?? null

import { useGroups } from '../../pickers/GroupPicker.tsx'
import type { CellProps } from '../../tables/schema.ts'

/** Articles only know the number of their group. */
export const ArticleGroupCell = ({ value }: CellProps<number>) =>
  useGroups('articleGroup')?.find(({ id }) => id === value)?.name ?? null

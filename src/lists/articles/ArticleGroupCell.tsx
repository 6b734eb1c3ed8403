import { useGroups } from '../../pickers/GroupPicker.tsx'
import type { CellProps } from '../../tables/schema.ts'

/** Articles only know the number of their group. */
export const ArticleGroupCell = ({ value }: CellProps<number | string>) =>
  useGroups('articleGroup')?.find(({ id }) => id === Number(value))?.name ?? null

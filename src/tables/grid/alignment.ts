import { DataType } from '../filters/filterTypes.ts'

/** Where the texts of a column stand: figures right, everything else left. */
export const getCellAlignment = (alignment: 'left' | 'center' | 'right' | undefined, dataType: string | undefined) =>
  alignment ?? (figures.includes(dataType) ? 'right' : 'left')

const figures: (string | undefined)[] = [DataType.Percentage, DataType.Price, DataType.Number]

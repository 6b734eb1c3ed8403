import type { DataProviderResult } from './useDataProvider.ts'

/** How far a request is. */
export type Answer = Pick<DataProviderResult<unknown>, 'pending' | 'failed' | 'refetch'>

/** Several answers that are of use only together. What is missing is asked for again. */
export const together = (...answers: Answer[]): Answer => ({
  pending: answers.some(({ pending }) => pending),
  failed: answers.some(({ failed }) => failed),
  refetch: async () => {
    await Promise.all(answers.filter(({ failed }) => failed).map(({ refetch }) => refetch()))
  },
})
export const isThere = ({ pending, failed }: Answer) => !pending && !failed

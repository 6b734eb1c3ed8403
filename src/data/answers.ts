import type { DataProviderResult } from './useDataProvider.ts'

/** The state of a request. */
export type Answer = Pick<DataProviderResult<unknown>, 'pending' | 'failed' | 'refetch'>

/** Combines requests that are only useful together. `refetch` repeats the failed ones. */
export const together = (...answers: Answer[]): Answer => ({
  pending: answers.some(({ pending }) => pending),
  failed: answers.some(({ failed }) => failed),
  refetch: async () => {
    await Promise.all(answers.filter(({ failed }) => failed).map(({ refetch }) => refetch()))
  },
})
export const isThere = ({ pending, failed }: Answer) => !pending && !failed

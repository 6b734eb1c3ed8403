import { serialQueue } from '../lib/serialQueue.ts'

/**
 * Runs a task while no other tab runs one of the same name; a closed tab hands over at once.
 * Browsers offer this to secure pages only: on plain http each tab is on its own.
 */
export async function exclusively<T>(name: string, task: () => Promise<T>, signal?: AbortSignal): Promise<T> {
  const { locks } = globalThis.navigator ?? {}
  if (locks) return locks.request(name, { signal }, task)
  const inOrder = queues.get(name) ?? serialQueue()
  queues.set(name, inOrder)
  return inOrder(async () => {
    signal?.throwIfAborted()
    return task()
  })
}

const queues = new Map<string, ReturnType<typeof serialQueue>>()

import { fromEvent, Observable } from 'rxjs'
import { serialQueue } from '../lib/serialQueue.ts'

/**
 * Runs a task while no other tab runs one with the same name. On plain http browsers offer no locks, so there it only
 * applies within the tab.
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

/**
 * Runs a stream in only one of the tabs that subscribe to it. When that tab closes or unsubscribes, the next one takes
 * over. `joined` emits when another tab subscribes.
 */
export const inOneTab = <T>(name: string, streamOf: (joined: Observable<unknown>) => Observable<T>): Observable<T> =>
  new Observable((subscriber) => {
    const waiting = new AbortController()
    const tabs = new BroadcastChannel(name)
    tabs.postMessage('joined')
    const run = async () => {
      const ended = new Promise<void>((resolve) => subscriber.add(resolve))
      subscriber.add(streamOf(fromEvent(tabs, 'message')).subscribe(subscriber))
      await ended
    }
    exclusively(name, run, waiting.signal).catch((error: unknown) => subscriber.error(error))
    return () => {
      waiting.abort()
      tabs.close()
    }
  })

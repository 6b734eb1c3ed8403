/** In ms: the delay before a request without an answer is repeated. */
const NEXT_TRY = 2000

/** How one kind of draft sends its changes. */
interface Rules<Change, Answer> {
  send: (change: Change) => Promise<Answer>
  /** Joins two changes into one, or returns undefined if they must be sent separately. */
  join: (waiting: Change, next: Change) => Change | undefined
  /** In ms: how long the newest change waits, so that quick keystrokes become one request. */
  quiet: (change: Change) => number
  answered: (change: Change, answer: Answer) => void
  failed: (change: Change, error: unknown) => void
  /** Whether the server did not process the change. It is then sent again before all others. */
  isUnanswered: (change: Change, error: unknown) => boolean
}

/** Sends the changes of one draft to the server in their order, one request at a time. Waiting changes can be joined. */
export class Outbox<Change, Answer> {
  #rules: Rules<Change, Answer>
  #waiting: Change[] = []
  #running?: Change
  /** Runs while the newest change can still be joined with another. Older changes are sent meanwhile. */
  #quiet?: ReturnType<typeof setTimeout>
  /** Runs after a request without an answer. */
  #pause?: ReturnType<typeof setTimeout>
  isClosed = false

  constructor(rules: Rules<Change, Answer>) {
    this.#rules = rules
  }

  /** All changes that the server has not confirmed, oldest first. */
  get open(): readonly Change[] {
    return this.#running ? [this.#running, ...this.#waiting] : this.#waiting
  }

  add(change: Change) {
    const last = this.#waiting.at(-1)
    const joined = last && this.#rules.join(last, change)
    this.#waiting = joined ? [...this.#waiting.slice(0, -1), joined] : [...this.#waiting, change]
    clearTimeout(this.#quiet)
    this.#quiet = setTimeout(this.release, this.#rules.quiet(change))
    void this.#next()
  }

  /** Sends all waiting changes without delay. */
  release = () => {
    clearTimeout(this.#quiet)
    this.#quiet = undefined
    void this.#next()
  }

  /** Removes waiting changes. The running request is not cancelled. */
  drop(test: (change: Change) => boolean): Change[] {
    const dropped = this.#waiting.filter(test)
    this.#waiting = this.#waiting.filter((change) => !dropped.includes(change))
    return dropped
  }

  /** Replaces each waiting change by one or more others, or by none. */
  replace(next: (change: Change) => Change | Change[]) {
    this.#waiting = this.#waiting.flatMap(next)
  }

  close() {
    this.isClosed = true
    clearTimeout(this.#quiet)
    clearTimeout(this.#pause)
  }

  async #next(): Promise<void> {
    const ready = this.#waiting.length - (this.#quiet ? 1 : 0)
    if (this.isClosed || this.#running || this.#pause || ready < 1) return
    const change = this.#waiting.shift()!
    this.#running = change
    let answer: Answer
    try {
      answer = await this.#rules.send(change)
    } catch (error) {
      const isUnanswered = this.#rules.isUnanswered(change, error)
      this.#running = undefined
      if (isUnanswered) this.#repeat(change)
      else this.#rules.failed(change, error)
      return this.#next()
    }
    this.#running = undefined
    this.#rules.answered(change, answer)
    return this.#next()
  }

  #repeat(change: Change) {
    this.#waiting.unshift(change)
    if (!this.isClosed) this.#pause = setTimeout(this.#goOn, NEXT_TRY)
  }

  #goOn = () => {
    this.#pause = undefined
    void this.#next()
  }
}

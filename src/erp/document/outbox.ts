/** How long after a request without an answer the next one follows. */
const NEXT_TRY = 2000

/** How the changes of one kind of copy travel. */
interface Rules<Change, Answer> {
  send: (change: Change) => Promise<Answer>
  /** The one change that says what both say, or nothing when they must travel apart. */
  join: (waiting: Change, next: Change) => Change | undefined
  /** Milliseconds of quiet that the newest change waits for, so that a burst of keystrokes is one request. */
  quiet: (change: Change) => number
  answered: (change: Change, answer: Answer) => void
  failed: (change: Change, error: unknown) => void
  /** Whether it goes first in line again because nobody has answered. */
  isUnanswered: (change: Change, error: unknown) => boolean
}

/** Sends the changes of one copy on the server in the order made, one request at a time. Changes that wait may travel together. */
export class Outbox<Change, Answer> {
  #rules: Rules<Change, Answer>
  #waiting: Change[] = []
  #running?: Change
  /** Runs while the newest change may still be joined by another: it stays, what is older goes. */
  #quiet?: ReturnType<typeof setTimeout>
  /** Runs after a request without an answer. */
  #pause?: ReturnType<typeof setTimeout>
  #isClosed = false

  constructor(rules: Rules<Change, Answer>) {
    this.#rules = rules
  }

  /** What the server has not confirmed yet, oldest first. */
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

  /** Sends all that waits now. */
  release = () => {
    this.#stopTimers()
    void this.#next()
  }

  /** Takes back what has not been sent; what is under way runs to its end. */
  drop(test: (change: Change) => boolean): Change[] {
    const dropped = this.#waiting.filter(test)
    this.#waiting = this.#waiting.filter((change) => !dropped.includes(change))
    return dropped
  }

  /** The copy is given up: nothing more is sent. */
  close() {
    this.#isClosed = true
    this.#stopTimers()
  }

  #stopTimers() {
    clearTimeout(this.#quiet)
    clearTimeout(this.#pause)
    this.#quiet = this.#pause = undefined
  }

  async #next(): Promise<void> {
    const ready = this.#waiting.length - (this.#quiet ? 1 : 0)
    if (this.#isClosed || this.#running || this.#pause || ready < 1) return
    const change = this.#waiting.shift()!
    this.#running = change
    let answer: Answer
    try {
      answer = await this.#rules.send(change)
    } catch (error) {
      this.#running = undefined
      this.#fail(change, error)
      return this.#next()
    }
    this.#running = undefined
    this.#rules.answered(change, answer)
    return this.#next()
  }

  #fail(change: Change, error: unknown) {
    if (!this.#rules.isUnanswered(change, error)) return this.#rules.failed(change, error)
    this.#waiting.unshift(change)
    if (!this.#isClosed) this.#pause = setTimeout(this.#goOn, NEXT_TRY)
  }

  #goOn = () => {
    this.#pause = undefined
    void this.#next()
  }
}

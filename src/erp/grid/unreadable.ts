/**
 * A text in a number cell that is not a number, such as "12,,50". It replaces the value, so that the row keeps the text
 * and marks it as an error. It is never sent to the server.
 */
export class Unreadable {
  readonly text: string

  constructor(text: string) {
    this.text = text
  }

  toString() {
    return this.text
  }

  /** Counts as 0 in sums. */
  valueOf() {
    return 0
  }
}

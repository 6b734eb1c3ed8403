/**
 * A text that is not a value, such as "12,,50" for a number or "31.02." for a date. It replaces the value, so that the
 * row keeps the text and marks it as an error. It is never sent to the server.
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

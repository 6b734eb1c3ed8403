/**
 * What the user has typed into a number cell if it is not one number, such as "12,,50". It takes the place of the value,
 * so that the row keeps it and shows it marked, but it is not sent.
 */
export class Unreadable {
  readonly text: string

  constructor(text: string) {
    this.text = text
  }

  toString() {
    return this.text
  }

  /** In sums it counts as nothing. */
  valueOf() {
    return 0
  }
}

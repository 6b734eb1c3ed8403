/** Senders for tests: the mail server refuses one, and the other is slow. */
export const failingSender = 'gestoert@musterwerk.example'
export const slowSender = 'langsam@musterwerk.example'

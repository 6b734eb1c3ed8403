/** Senders that behave as some do: one is refused by its mail server, one is slow. */
export const failingSender = 'gestoert@musterwerk.example'
export const slowSender = 'langsam@musterwerk.example'

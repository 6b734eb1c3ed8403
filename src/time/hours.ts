/** Formats 90 minutes as "01:30". */
export function formatMinutes(minutes: number) {
  const whole = Math.round(Math.abs(minutes))
  const [hours, rest] = [Math.floor(whole / 60), whole % 60].map((part) => String(part).padStart(2, '0'))
  return `${minutes < 0 && whole ? '-' : ''}${hours}:${rest}`
}

/** Parses "7:05", "0830" and "45" as 425, 510 and 45 minutes. Text without a number is 0. */
export function parseDurationText(text: string) {
  const [hours, minutes] = text.includes(':') ? text.split(':') : [text.slice(0, -2), text.slice(-2)]
  return number(hours) * 60 + number(minutes)
}

const number = (text: string | undefined) => Number.parseInt(text ?? '', 10) || 0

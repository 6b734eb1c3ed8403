import { Avatar } from './Avatar.tsx'

/** The first letters of a name, for example a customer's. */
export const NameAvatar = ({ name }: { name: string }) => (
  <Avatar isSquare shortName={name.trim().slice(0, 2)} bgColor={colourOf(name)} fontColor="var(--ink)" />
)

/** One of the light colours. A name always gets the same one. */
function colourOf(name: string) {
  const sum = new TextEncoder().encode(name).reduce((sum, byte) => sum + byte, 0)
  return `var(--bgShade${(sum % 5) + 1})`
}

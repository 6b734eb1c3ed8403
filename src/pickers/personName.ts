const address = /^(?:(Frau|Fr|Mrs|Ms|Miss)|Herrn?|Hr|Mr)\.?\s+/i
const titles = /^(?:(?:(?:Dr|Prof|Dipl|Ing|Mag|med|dent|rer|nat|phil|jur|h\.c)\.\S*|Dr|Prof)\s+)+/i
/** The last word, or more if the surname begins with a word such as "von". */
const surname = /^(|.*?\s)((?:von|vom|van|zu|zum|zur|de|del|della|der|den|di|da|du|ten|ter)\s.+|\S+)$/i

/** Reads "Eva Maria Müller", "Müller, Eva Maria" and "Frau Dr. van der Berg". */
export function readPersonName(text: string) {
  const [addressed = '', female] = address.exec(text) ?? []
  // In "Meier, Dr. Eva" the title is before the first name.
  const [, before = '', rest = ''] = /^([^,]+,\s*)?(.*)$/.exec(text.slice(addressed.length)) ?? []
  const [title = ''] = titles.exec(before) ?? titles.exec(rest) ?? []
  const name = (before + rest).replace(title, '')
  const [, last, first] = /^([^,]+),(.*)$/.exec(name) ?? []
  const [, firstName = '', lastName = name] = last ? [name, first, last] : (surname.exec(name) ?? [])
  return {
    isFemale: !!female,
    fields: { name: lastName.trim(), firstName: firstName.trim(), ...(title && { titleExtension: title.trim() }) },
  }
}

type Numbers = Partial<Record<'phoneNumber' | 'mobileNumber', string | null>>

/** The number of a company. Private customers often only have a mobile phone. */
export const numberToCall = ({ phoneNumber, mobileNumber }: Numbers) => phoneNumber || mobileNumber || undefined

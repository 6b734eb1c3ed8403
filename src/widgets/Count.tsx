import css from './Count.module.css'

/** How many there are, behind what they are called; nothing is said of none. */
export const Count = ({ of: count }: { of: number }) => count > 0 && <span className={css.count}>{count}</span>

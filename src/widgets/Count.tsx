import css from './Count.module.css'

/** The number of records after a title. Hidden if it is 0. */
export const Count = ({ of: count }: { of: number }) => count > 0 && <span className={css.count}>{count}</span>

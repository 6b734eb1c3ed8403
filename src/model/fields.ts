import type { Entities, EntityType } from './index.ts'

type Fields<E extends EntityType> = Entities[E]['fields']
type Target<F> = F extends readonly [string, infer T] ? T : never

/**
 * A selection of fields: null for a plain field, a shape for one record, [shape] for a list, and one shape per kind
 * where several kinds are possible.
 */
export type DataShape<E extends EntityType> = { readonly __typename?: null } & {
  readonly [K in keyof Fields<E>]?: Fields<E>[K] extends string
    ? null
    : Target<Fields<E>[K]> extends infer T
      ? T extends EntityType
        ? DataShape<T> | readonly [DataShape<T>]
        : T extends readonly EntityType[]
          ? MembersShape<T> | readonly [MembersShape<T>]
          : never
      : never
}
type MembersShape<T extends readonly EntityType[]> = { readonly [M in T[number]]?: DataShape<M> }

/** Rejects unknown names in a shape at any depth. A generic constraint alone would allow extra names. */
export type Known<E extends EntityType, S> = S extends readonly [infer One]
  ? readonly [Known<E, One>]
  : {
      [K in keyof S]: K extends keyof Fields<E>
        ? Fields<E>[K] extends readonly [string, infer T]
          ? T extends EntityType
            ? Known<T, S[K]>
            : T extends readonly EntityType[]
              ? { [M in keyof S[K]]: M extends T[number] ? Known<M, S[K][M]> : never }
              : never
          : null
        : K extends '__typename'
          ? null
          : never
    }

/** The type of the record that a shape returns. Only the names are typed, not the values. */
export type RecordOf<E extends EntityType, S> = unknown extends S
  ? Value
  : Entities[E] extends { kind: 'union' }
    ? MemberOf<S>
    : { __typename?: Entities[E]['type'] } & {
        -readonly [K in Exclude<keyof S, '__typename'>]: K extends keyof Fields<E>
          ? Fields<E>[K] extends readonly [string, infer T]
            ? T extends EntityType
              ? S[K] extends readonly [infer One]
                ? RecordOf<T, One>[]
                : RecordOf<T, S[K]> | null
              : MemberOf<S[K]> | null
            : Value
          : never
      }
/** One of several kinds of record. `__typename` tells which. */
type MemberOf<S> = { [M in keyof S & EntityType]: RecordOf<M, S[M]> }[keyof S & EntityType]
// biome-ignore lint/suspicious/noExplicitAny: the server defines the types of the values
type Value = any

type Every<T extends readonly EntityType[], P extends string> = T extends readonly [
  infer First extends EntityType,
  ...infer Rest extends EntityType[],
]
  ? [FieldPath<First, P>] extends [never]
    ? never
    : Every<Rest, P>
  : P

/**
 * A dotted path such as 'mainContact.displayName', checked name by name. In a field of several kinds, every kind must
 * have the rest of the path.
 */
export type FieldPath<E extends EntityType, P extends string> = P extends `${infer Head}.${infer Rest}`
  ? Head extends keyof Fields<E>
    ? Target<Fields<E>[Head]> extends infer T
      ? [T] extends [never]
        ? never
        : T extends EntityType
          ? [FieldPath<T, Rest>] extends [never]
            ? never
            : P
          : T extends readonly EntityType[]
            ? [Every<T, Rest>] extends [never]
              ? never
              : P
            : never
      : never
    : never
  : P extends keyof Fields<E>
    ? P
    : never

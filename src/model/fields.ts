import type { Entities, EntityType } from './index.ts'

type Fields<E extends EntityType> = Entities[E]['fields']
type Target<F> = F extends readonly [string, infer T] ? T : never

/** What a screen asks for: null for a plain field, a shape for one record, [shape] for a list, a shape per member where several kinds may stand. */
export type DataShape<E extends EntityType> = { readonly __typename?: null } & {
  readonly [K in keyof Fields<E>]?: Fields<E>[K] extends string
    ? null
    : Target<Fields<E>[K]> extends infer T
      ? T extends EntityType
        ? DataShape<T> | readonly [DataShape<T>]
        : T extends readonly EntityType[]
          ? { readonly [M in T[number]]?: DataShape<M> }
          : never
      : never
}

/** Refuses every name in a shape that the entity does not have, at any depth; a generic constraint alone lets extra names pass. */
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

/** The record that answers a shape. Names are known to the compiler, plain values are the server's. */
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
/** One of several kinds of record; `__typename` tells which. */
type MemberOf<S> = { [M in keyof S & EntityType]: RecordOf<M, S[M]> }[keyof S & EntityType]
// biome-ignore lint/suspicious/noExplicitAny: the server's schema of values is not ours to fix
type Value = any

type Every<T extends readonly EntityType[], P extends string> = T extends readonly [
  infer First extends EntityType,
  ...infer Rest extends EntityType[],
]
  ? [FieldPath<First, P>] extends [never]
    ? never
    : Every<Rest, P>
  : P

/** A dotted path such as 'mainContact.displayName', checked name by name; behind a field of several kinds every kind must know the rest. */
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

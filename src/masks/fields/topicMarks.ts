import type { FieldEffect } from '../record/fieldEffects.ts'
import type { FormChange } from '../record/form.ts'
import type { FormValues } from '../record/values.ts'

interface TopicMarkTitle {
  /** Undefined if the title does not change. */
  title?: string
  /** The new mark in the title. */
  topicMark?: string
}

/** "12 Service" → "Service": topics are sorted by the number before their name. */
const stripTopicMarkNumber = (name?: string | null) => (name ?? '').replace(/^\d+ /, '')

/** The text that marks the chosen topic in a title. */
export const topicMarkOf = (topics?: readonly { name?: string }[] | null) =>
  stripTopicMarkNumber(topics?.[0]?.name) || undefined

export const withTopicMark = (words: string, mark: string) => (words.trim() ? `${words.trimEnd()} | ${mark}` : mark)

/** Whether a title consists of these words and the mark of a topic that was chosen later. */
export const isMarkAdded = (title: string, words: string, mark: string | undefined) =>
  !!mark && title !== words && title === withTopicMark(words, mark)

/** Keeps the chosen topic in the title of a task, note or call memo: "Call | Service". */
export function buildTopicMarkTitle(
  title: string,
  topics: readonly { name: string }[],
  topicMark: string | undefined,
): TopicMarkTitle {
  const next = topicMarkOf(topics)
  // Only replaces the mark at the end. The user may have written the same word before it, or removed the mark.
  const isMarked = !topicMark || title === topicMark || title.endsWith(`| ${topicMark}`)
  if (!isMarked || !(next ?? topicMark)) return { topicMark: next ?? topicMark }
  const words = topicMark ? title.slice(0, -topicMark.length).replace(/\| $/, '') : title
  if (!next) return { title: words, topicMark }
  // The user may have typed the mark before choosing the topic.
  if (words.trim() === next || words.trimEnd().endsWith(`| ${next}`)) return { title: words.trimEnd(), topicMark: next }
  return { title: withTopicMark(words, next), topicMark: next }
}

/** The effect of a chosen topic in forms whose records have a title. */
export const topicInTitle: FieldEffect = (topics, previous, { values, chosen }) => {
  const words = (values.title ?? '').trimEnd()
  const former = topicMarkOf(previous)
  // If the user has typed the name of the topic as the title, it must stay: the program has not added it.
  const mark = words === former && chosen.has('title') ? undefined : former
  return { title: buildTopicMarkTitle(words, topics ?? [], mark).title?.trimEnd() ?? words }
}

/** A record has one topic or none. */
export function topicRelation({ values, stored }: Pick<FormChange, 'values' | 'stored'>) {
  const topicOf = ({ topicMarkList }: FormValues): number => topicMarkList?.[0]?.id ?? 0
  return topicOf(values) === topicOf(stored) ? {} : { topic: { set: topicOf(values) } }
}

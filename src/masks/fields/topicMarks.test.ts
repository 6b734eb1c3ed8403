// @vitest-environment node
import { expect, test } from 'vitest'
import { buildTopicMarkTitle, topicRelation } from './topicMarks.ts'

const service = [{ name: '12 Service' }]
test.each([
  ['Call', service, undefined, false, { title: 'Call | Service', topicMark: 'Service' }],
  ['Call | Service', [{ name: 'Support' }], 'Service', false, { title: 'Call | Support', topicMark: 'Support' }],
  ['Call | Support', [], 'Support', false, { title: 'Call ', topicMark: 'Support' }],
  [
    'Service planen | Service',
    [{ name: 'Support' }],
    'Service',
    false,
    { title: 'Service planen | Support', topicMark: 'Support' },
  ],
  ['Service planen', [{ name: 'Support' }], 'Service', false, { topicMark: 'Support' }],
  ['Wartung | Service', service, undefined, false, { title: 'Wartung | Service', topicMark: 'Service' }],
  ['Wartung Service', service, undefined, false, { title: 'Wartung Service | Service', topicMark: 'Service' }],
  ['', service, undefined, false, { title: 'Service', topicMark: 'Service' }],
  ['Service', [], 'Service', false, { title: '', topicMark: 'Service' }],
  ['Call', [], undefined, false, { topicMark: undefined }],
  ['Call', service, 'Support', true, { topicMark: 'Support' }],
])('title %j with %j', (title, topics, mark, isPristine, expected) => {
  expect(buildTopicMarkTitle(title, topics, mark, isPristine)).toEqual(expected)
})

const topics = (...ids: number[]) => ({ topicMarkList: ids.map((id) => ({ id })) })
test.each([
  ['an unchanged topic is not sent, because a colleague may have changed it', topics(3), topics(3), {}],
  ['a record that never had a topic', { topicMarkList: null }, topics(), {}],
  ['a new record', topics(3), {}, { topic: { set: 3 } }],
  ['another topic', topics(4), topics(3), { topic: { set: 4 } }],
  ['a removed topic', { topicMarkList: null }, topics(3), { topic: { set: 0 } }],
])('relation to send: %s', (_, values, stored, expected) => {
  expect(topicRelation({ values, stored })).toEqual(expected)
})

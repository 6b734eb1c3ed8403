// @vitest-environment node
import { expect, test } from 'vitest'
import { buildTopicMarkTitle, topicRelation } from './topicMarks.ts'

const service = [{ name: '12 Service' }]
test.each([
  ['Call', service, undefined, { title: 'Call | Service', topicMark: 'Service' }],
  ['Call | Service', [{ name: 'Support' }], 'Service', { title: 'Call | Support', topicMark: 'Support' }],
  ['Call | Support', [], 'Support', { title: 'Call ', topicMark: 'Support' }],
  [
    'Service planen | Service',
    [{ name: 'Support' }],
    'Service',
    { title: 'Service planen | Support', topicMark: 'Support' },
  ],
  ['Service planen', [{ name: 'Support' }], 'Service', { topicMark: 'Support' }],
  ['Wartung | Service', service, undefined, { title: 'Wartung | Service', topicMark: 'Service' }],
  ['Wartung Service', service, undefined, { title: 'Wartung Service | Service', topicMark: 'Service' }],
  ['', service, undefined, { title: 'Service', topicMark: 'Service' }],
  ['Service', [], 'Service', { title: '', topicMark: 'Service' }],
  ['Call', [], undefined, { topicMark: undefined }],
])('title %j with %j', (title, topics, mark, expected) => {
  expect(buildTopicMarkTitle(title, topics, mark)).toEqual(expected)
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

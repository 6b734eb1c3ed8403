// @vitest-environment node
import { expect, test } from 'vitest'
import { buildTopicMarkTitle } from './topicMarks.ts'

const service = [{ name: '12 Service' }]
test.each([
  ['Call', service, undefined, false, { title: 'Call | Service', topicMark: 'Service' }],
  ['Call | Service', [{ name: 'Support' }], 'Service', false, { title: 'Call | Support', topicMark: 'Support' }],
  ['Call | Support', [], 'Support', false, { title: 'Call ', topicMark: 'Support' }],
  ['', service, undefined, false, { title: 'Service', topicMark: 'Service' }],
  ['Service', [], 'Service', false, { title: '', topicMark: 'Service' }],
  ['Call', [], undefined, false, { topicMark: undefined }],
  ['Call', service, 'Support', true, { topicMark: 'Support' }],
])('title %j with %j', (title, topics, mark, isPristine, expected) => {
  expect(buildTopicMarkTitle(title, topics, mark, isPristine)).toEqual(expected)
})

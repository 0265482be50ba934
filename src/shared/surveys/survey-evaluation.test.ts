/*
 * Checks conditions on their own first, then their effect on which questions of a form were asked,
 * and finally the count of questions in a stored form. One set of answers serves all conditions,
 * and one small form serves the other two tests.
 */
import { expect, it } from 'vitest';
import { countQuestions, parseFormSchema } from './form-schema';
import { SurveyEvaluation } from './survey-evaluation';
import { parseCondition } from './survey-expression';

const ANSWERS = {
  age: 30,
  pain: false,
  zero: 0,
  ache: '4,5',
  goal: 'run far',
  days: ['mo', 'tu'],
  blank: '',
};

// Undefined is expected for a text that doesn't parse, as opposed to false for a condition that
// doesn't hold. `{constructor}` makes sure that names inherited from `Object` don't pass for
// answers.
it.each<[string, boolean | undefined]>([
  ["{age} = '30'", true],
  ['{age} > 4', true],
  ['{age} <= -1.5', false],
  ['{ache} >= 3', true],
  ['{ache} = 4.5', true],
  ['{pain} = false and {zero} = 0', true],
  ['{goal} contains "far"', true],
  ["{days} contains 'mo'", true],
  ["{days} contains 'm'", false],
  ["{blank} = ''", false],
  ['{missing} < 1', false],
  ["{missing} != 'yes'", true],
  ["{constructor} contains 'Object'", false],
  ['true or true and false', true],
  ['(true or true) and false', false],
  ['NOT {age} = 30 or {age} = 30', true],
  ['{age} =', undefined],
  ['({age} = 30', undefined],
  ["{goal} = 'run", undefined],
  ['{age} = 30; alert(1)', undefined],
])('reads %s as %s', (text, expected) => {
  expect(parseCondition(text)?.(ANSWERS)).toBe(expected);
});

/**
 * `side` depends on `where`, which depends on `pain`, so hiding carries over from page to page.
 */
const FORM = parseFormSchema({
  pages: [
    {
      elements: [
        { type: 'radio', name: 'pain' },
        { type: 'html', name: 'note' },
        { type: 'panel', elements: [{ type: 'text', name: 'where', visibleIf: "{pain} = 'yes'" }] },
        { type: 'text', name: 'unreadable', visibleIf: '{pain} ~' },
      ],
    },
    { visibleIf: "{where} = 'knee'", elements: [{ type: 'text', name: 'side' }] },
    { title: 'Without a list of elements' },
  ],
});

it.each([
  [{ pain: 'yes', where: 'knee' }, []],
  [{ pain: 'no', where: 'knee' }, ['where', 'side']],
  [{}, ['where', 'side']],
])('with the answers %j does not ask %j', (answers, hidden) => {
  // `unreadable` is in none of the lists: a condition that can't be parsed leaves its question
  // shown.
  expect([...SurveyEvaluation.of(FORM, answers).hiddenAnswerKeys]).toEqual(hidden);
});

it('counts the questions of a stored form, and none of anything else', () => {
  const stored = [JSON.stringify(FORM), 'not-json', 42, {}, null];
  // The four are `pain`, `where`, `unreadable` and `side`; the `html` note and the panel itself
  // don't count.
  expect(stored.map((each) => countQuestions(parseFormSchema(each)))).toEqual([4, 0, 0, 0, 0]);
});

/*
 * Checks the rules for editing, scheduling and reading surveys, mostly by sending a small stored
 * row or form through the same conversions as the feature: toSurveyDetail, toSurveyDraft, an edit
 * and then draftColumns. Several cases add mergeEdit at the end, to see what a save keeps of
 * somebody else's changes. The later ones cover the timeline of responses and the conditions
 * between questions. The cases share no state that changes, so their order doesn't matter.
 */
import {
  elementsOf,
  type FormSchema,
  parseFormSchema,
  type Question,
} from '@shared/surveys/form-schema';
import { conditionHolds } from '@shared/surveys/survey-expression';
import { describe, expect, it } from 'vitest';
import { mergeEdit } from '@/lib/merge-edit';
import { words } from '../components/responses/response-diff-view.words';
import { ownersOfBrokenConditions } from './broken-conditions';
import { getContentBlockPoster, withContent, withContentBlockPoster } from './content-block';
import { editQuestion, movePage, removeElement, withIds } from './form-edits';
import { createEmptyFormSchema, relabelled } from './form-factories';
import { readFormJson } from './form-json';
import { applyMarkdownTool } from './markdown-toolbar';
import { answerConditions, fileReference } from './question-values';
import { buildResponseTimeline } from './response-diff';
import { copyForClient, copyOf, newSurveyColumns } from './survey-columns';
import { draftColumns, timeOf, toSurveyDraft, withTime } from './survey-draft';
import { toResponseDetail, toSurveyDetail } from './survey-records';

/**
 * Two times on purpose: the draft edits 09:00 and has to carry 18:00 along.
 */
const SCHEDULED = toSurveyDetail({
  id: 's',
  name: 'Weekly',
  rrule_string: 'FREQ=DAILY',
  scheduled_times: ['09:00', '18:00'],
});

it('keeps keys that it does not know at every depth, and leaves the stored row alone', () => {
  // The key app stands at each level, with another number each time, to show where an unknown key
  // would get lost.
  const metadata = { app: 2, content: { app: 3, thumbnailUrl: 'old' } };
  const stored = {
    app: 0,
    pages: [{ app: 1, elements: [{ type: 'content_video', name: 'v', metadata }] }],
  };
  // Taken before the edit, since comparing stored with itself would hide a change made in place.
  const original = structuredClone(stored);
  const { schema } = toSurveyDraft(toSurveyDetail({ id: 's', configuration: stored }));
  // The stored block has no id; toSurveyDraft gives it one, so the id must be read from the
  // draft's schema.
  const edited = editQuestion(elementsOf(schema)[0]?.id, (block) =>
    withContent(block, (content) =>
      withContentBlockPoster(content, { url: ' u ', mediaItemId: 'm' }),
    ),
  )(schema);
  expect(edited).toMatchObject({
    app: 0,
    pages: [{ app: 1, id: expect.stringMatching(/^page-/) }],
  });
  // The new poster takes the place of thumbnailUrl, and its address is trimmed from ' u ' to 'u'.
  expect(elementsOf(edited)[0]?.metadata).toEqual({
    app: 2,
    content: { app: 3, posterUrl: 'u', posterMediaItemId: 'm' },
  });
  expect(stored).toEqual(original);
  // A media item alone is no poster as long as its address is blank.
  expect(getContentBlockPoster({ posterUrl: ' ', posterMediaItemId: 'm' })).toBeNull();
});

// The first holder keeps the id and the later one gets a new one, so that references to the
// original still hold.
it('gives an element that was pasted with its id another one', () => {
  const twin = { id: 'q', type: 'text', name: 'a' } as const;
  const form: FormSchema = {
    version: '1',
    id: 'f',
    title: '',
    pages: [{ elements: [twin, { ...twin, name: 'b' }] }],
  };
  expect(elementsOf(withIds(form)).map(({ id }) => id)).toEqual([
    'q',
    expect.stringMatching(/^q-/),
  ]);
  // Or an edit of either would not find it again.
  expect(withIds(form)).toEqual(withIds(form));
});

// The chosen time replaces 09:00 and comes before 18:00. Choosing 18:00 itself must not list it
// twice, and choosing none clears the later times too. The empty recurrence is saved as null.
it.each([
  ['07:30', ['07:30', '18:00']],
  ['18:00', ['18:00']],
  [null, null],
])('saves the time %s as %j', (time, scheduled_times) => {
  const columns = draftColumns({ ...toSurveyDraft(SCHEDULED), time, recurrence: '' });
  expect(columns).toMatchObject({ scheduled_times, rrule_string: null });
});

// Three states go into the merge: the own edit, the draft that it began from and the latest one
// stored. The result must hold 'Mine' from the first and 'Stress?' from the last.
it('keeps a colleague’s new question and name while another question is edited', () => {
  const form = (...titles: string[]) => ({
    pages: [
      { id: 'p', elements: titles.map((title, id) => ({ id: `q${id}`, type: 'text', title })) },
    ],
  });
  const draft = (name: string, ...titles: string[]) =>
    toSurveyDraft(toSurveyDetail({ id: 's', name, configuration: form(...titles) }));
  const base = draft('Weekly', 'Mood?', 'Sleep?');
  const own = {
    ...base,
    schema: editQuestion('q0', (mood) => ({ ...mood, title: 'Mine' }))(base.schema),
  };
  const latest = draft('Theirs', 'Mood?', 'Sleep?', 'Stress?');
  const [mine, before, theirs] = [own, base, latest].map(draftColumns);
  expect(mergeEdit('surveys', { ...mine }, { ...before }, { ...theirs })).toMatchObject({
    updates: { configuration: form('Mine', 'Sleep?', 'Stress?') },
  });
});

// The row is read twice and its ids are generated each time. If they differed, the question
// removed here could come back from the latest version as if it were new.
it('keeps a question removed where pages and questions are stored without ids', () => {
  const elements = ['Mood?', 'Sleep?'].map((title) => ({ type: 'text', name: title, title }));
  const configuration = { pages: [{ elements }] };
  const read = () => toSurveyDraft(toSurveyDetail({ id: 's', name: 'Weekly', configuration }));
  const base = read();
  const [mood] = elementsOf(base.schema);
  const own = { ...base, schema: removeElement(mood?.id ?? '')(base.schema) };
  const [mine, before, latest] = [own, base, read()].map(draftColumns);
  expect(mergeEdit('surveys', { ...mine }, { ...before }, { ...latest })).toEqual({
    updates: { configuration: own.schema },
  });
});

// The two copies differ only in clientContractId, which alone decides between a draft and an
// active survey.
it("copies every time, as a draft template or as a client's active survey", () => {
  const copies = [copyOf(SCHEDULED), { ...copyOf(SCHEDULED), clientContractId: 'c' }];
  expect(copies.map(newSurveyColumns)).toMatchObject([
    { is_active: false, scheduled_times: ['09:00', '18:00'] },
    { is_active: true, client_contract_id: 'c', rrule_string: 'FREQ=DAILY' },
  ]);
});

// An hour in the rule wins over the stored 09:00, so BYHOUR=8 shows 08:00. Choosing 19:00 must
// remove BYHOUR and BYMINUTE, or the rule would go on hiding the chosen time; COUNT=3 has to
// survive that.
it.each([
  ['FREQ=DAILY;BYHOUR=8', '08:00', 'FREQ=DAILY'],
  ['FREQ=DAILY;BYHOUR=18;BYMINUTE=30;COUNT=3', '18:30', 'FREQ=DAILY;COUNT=3'],
  ['FREQ=DAILY', '09:00', 'FREQ=DAILY'],
])('%s comes at %s, until another time is chosen', (rrule_string, shown, rule) => {
  const draft = toSurveyDraft(
    toSurveyDetail({ id: 's', rrule_string, scheduled_times: ['09:00'] }),
  );
  expect(timeOf(draft)).toBe(shown);
  const chosen = { ...draft, ...withTime(draft.recurrence, '19:00') };
  expect(draftColumns(chosen)).toMatchObject({ rrule_string: rule, scheduled_times: ['19:00'] });
  expect(timeOf(chosen)).toBe('19:00');
});

describe('a questionnaire that ends', () => {
  // The last day is a Monday, 30 November 2026, a month before the day on which the copies are
  // made.
  const ended = { ...SCHEDULED, rruleString: 'FREQ=WEEKLY;BYDAY=MO;UNTIL=20261130T235959Z' };
  const day = { today: '2026-12-31', timezone: 'Europe/Berlin' };

  // As long means as many dates: from 5 October to 30 November there are nine Mondays, and from 31
  // December the ninth is 1 March. A COUNT is relative to the start and needs no change.
  it.each([
    [ended.rruleString, 'FREQ=WEEKLY;BYDAY=MO;UNTIL=20270301T235959Z'],
    ['FREQ=WEEKLY;BYDAY=MO;COUNT=8', 'FREQ=WEEKLY;BYDAY=MO;COUNT=8'],
  ])(
    'begins today as the copy of what a client was asked, and lasts as long: %s',
    (own, copied) => {
      const theirs = { ...ended, rruleString: own, clientContractId: 'c', startDate: '2026-10-05' };
      expect(copyForClient(theirs, day)).toMatchObject({
        name: 'Weekly (copy)',
        startDate: '2026-12-31',
        rruleString: copied,
      });
    },
  );

  // A template keeps its own end, so it is refused once that has passed, with the day named in the
  // message. On the last day itself it can still be assigned.
  it('is not assigned from a template after its last day', () => {
    expect(() => copyForClient(ended, day)).toThrow('30.11.2026');
    expect(copyForClient(ended, { ...day, today: '2026-11-30' })).toMatchObject({
      name: 'Weekly',
      rruleString: ended.rruleString,
    });
  });
});

/**
 * Puts the elements on a single page, so the paths in the problems begin with pages.0.
 */
const formWith = (...elements: object[]) => JSON.stringify({ pages: [{ elements }] });

// The detail depends on the kind: nothing for broken syntax, the path for a wrong shape and the
// key for a repeated one. The repeated 'a' sits inside a panel, so nested questions have to be
// compared with the outer ones.
it.each([
  ['{', 'syntax', ''],
  ['{}', 'shape', 'pages'],
  [formWith({ type: 'text', name: 'a', title: {} }), 'shape', 'pages.0.elements.0.title'],
  [
    formWith(
      { type: 'text', name: 'a' },
      { type: 'panel', name: 'p', elements: [{ type: 'url', name: 'a' }] },
    ),
    'repeatedKey',
    'a',
  ],
])('does not apply the JSON %s', (json, kind, detail) => {
  expect(readFormJson(json)).toEqual({ problem: { kind, detail } });
});

// The selection [3, 4] is the "c". Inserting replaces it, wrapping leaves the cursor before the
// closing mark, and the line prefix goes after the line break while the cursor stays in front of
// the "c".
it.each([
  ['insert', 'a\nb*d', 4],
  ['wrap', 'a\nb*c*d', 5],
  ['linePrefix', 'a\n*bcd', 4],
] as const)('applies a Markdown tool of the kind %s', (kind, text, cursor) => {
  expect(applyMarkdownTool('a\nbcd', [3, 4], { kind, fragment: '*' })).toEqual({ text, cursor });
});

// The query contains a slash, so it must be cut off before the last part of the path is taken, or
// the name would be "b". A blank filename gives way to name. An address that isn't http or https
// is shown as plain text without a link.
it.each([
  ['https://a.example/scan.pdf?key=a/b', 'scan.pdf', true],
  [{ filename: ' ', name: 'Scan' }, 'Scan', false],
  [{}, undefined, false],
  ['file:///etc/passwd', 'file:///etc/passwd', false],
])('names the file %j', (value, name, hasAddress) => {
  expect(fileReference(value)).toEqual({ name, url: hasAddress ? value : undefined });
});

// The rows arrive out of order, and the two anonymous ones would pair with each other if a missing
// user counted as one person.
it('pairs each response with the same person’s previous one, and anonymous ones with none', () => {
  const rows = [
    { id: 'a3', user_id: 'a', submitted_at: '2026-03-05T00:00:00Z' },
    { id: 'x2', submitted_at: '2026-03-04T00:00:00Z' },
    { id: 'a1', user_id: 'a', submitted_at: '2026-03-01T00:00:00Z' },
    { id: 'x1', submitted_at: '2026-03-02T00:00:00Z' },
    { id: 'a2', user_id: 'a', submitted_at: '2026-03-03T00:00:00Z' },
  ];
  const timeline = buildResponseTimeline(rows.map(toResponseDetail));
  expect(rows.map(({ id }) => timeline.get(id)?.previousId)).toEqual([
    'a2',
    null,
    null,
    null,
    'a1',
  ]);
});

// 'begun' is dated between the two submissions, so it would become the previous one of 'second' if
// it counted.
it('compares submissions, and neither counts nor compares what was only begun', () => {
  const metadata = {
    schema: { hash: 'h', questions: { sleep: { label: 'Sleep', type: 'number' } } },
  };
  const row = { user_id: 'a', answers: { sleep: 7 }, metadata };
  const timeline = buildResponseTimeline(
    [
      { ...row, id: 'first', submitted_at: '2026-03-01T00:00:00Z' },
      { ...row, id: 'begun', created_at: '2026-03-08T00:00:00Z', answers: {} },
      { ...row, id: 'second', submitted_at: '2026-03-09T00:00:00Z' },
    ].map(toResponseDetail),
  );
  // Both answers are 7, so one question was compared and none changed; the total of 2 leaves out
  // 'begun'.
  expect(timeline.get('second')).toMatchObject({
    ...{ previousId: 'first', ordinal: 2, total: 2 },
    changedCount: { changed: 0, compared: 1 },
  });
  expect(timeline.get('begun')).toMatchObject({ previous: null, changedCount: null });
});

// Searches the wording of the comparison view in both languages, so a new text that praises or
// blames fails here.
it('describes a comparison without judging it', () => {
  expect(JSON.stringify(words)).not.toMatch(
    /progress|fortschritt|adh[eä]ren|einhaltung|improve|better|besser|worse|schlechter|score|bewertung/i,
  );
});

// No question is called 'pain'. The page that mentions it is listed as a whole, and so is the
// question inside the panel, but not the panel. 'kept' asks only for 'goal', which exists, and
// stays out.
it('names what depends on a question that was removed', () => {
  const form: FormSchema = {
    ...createEmptyFormSchema('Check-in'),
    pages: [
      { elements: [{ type: 'text', name: 'goal' }] },
      {
        visibleIf: "{goal} = '{quoted}' or { pain } > 3",
        elements: [
          { type: 'text', name: 'kept', visibleIf: "{goal} != 'run'" },
          {
            type: 'panel',
            name: 'group',
            elements: [{ type: 'text', name: 'where', enableIf: '{pain}' }],
          },
        ],
      },
    ],
  };
  expect(ownersOfBrokenConditions(form)).toEqual([
    form.pages[1],
    { type: 'text', name: 'where', enableIf: '{pain}' },
  ]);
});

// One part that can't be met is enough, even beside an "or" that could hold. The scales run from 1
// to 5, where a rating without rateMin starts at 1. A number has no scale, so 600 is possible, and
// comparing a question with itself isn't reported.
it.each([
  ['radio', "{q} = 'bad'", false],
  ['radio', "{q} = 'removed'", true],
  ['radio', "{q} != 'removed'", false],
  ['checkbox', "{q} contains 'bad' or {q} contains 'removed'", true],
  ['slider', "{q} = '3'", false],
  ['slider', '{q} > 0 and not {q} >= 5', false],
  ['slider', '{q} > 6', true],
  ['rating', '{q} < 1', true],
  ['rating', '{q} > {q}', false],
  ['number', '{q} > 600', false],
] as const)('knows whether an answer to a %s can meet %s', (type, visibleIf, isBroken) => {
  const choices = ['good', 'bad'].map((value) => ({ value, text: value }));
  const scale = type === 'slider' ? { min: 1, max: 5 } : type === 'rating' ? { rateMax: 5 } : {};
  const form: FormSchema = {
    ...createEmptyFormSchema('Check-in'),
    pages: [{ elements: [{ type, name: 'q', choices, ...scale }] }, { visibleIf, elements: [] }],
  };
  // The condition sits on the second page, so one owner at most can be found.
  expect(ownersOfBrokenConditions(form)).toHaveLength(isBroken ? 1 : 0);
});

// The condition stays the same and only the order changes: after the move, the page asks for an
// answer that hasn't been given yet.
it('names what was moved before the question that it depends on', () => {
  const elements = [{ type: 'switch', name: 'injury' }] as const;
  const followUps = { visibleIf: '{injury} = true', elements: [] };
  const form = { ...createEmptyFormSchema('Check-in'), pages: [{ elements }, followUps] };
  expect(ownersOfBrokenConditions(form)).toEqual([]);
  expect(ownersOfBrokenConditions(movePage(1, -1)(form))).toEqual([followUps]);
});

// Null must count as no condition; a form that failed to parse would give null here and not the
// empty list.
it('opens a form whose conditions are stored as null', () => {
  const elements = [{ type: 'text', name: 'goal', visibleIf: null }];
  const form = parseFormSchema({ pages: [{ visibleIf: null, elements }] });
  expect(form && ownersOfBrokenConditions(form)).toEqual([]);
});

it('asks whoever leaves a switch at no what is meant for a no, unless it was hidden from them', () => {
  const ready: Question = { type: 'switch', name: 'ready', visibleIf: "{ill} = 'no'" };
  // The condition for a no joins three parts: ready isn't true, the page's age condition and the
  // switch's own condition on ill.
  const [, no] = answerConditions(ready, { visibleIf: '{age} > 17', elements: [ready] });
  const holds = (answers: object) => conditionHolds(no?.condition, { ...answers }, false);
  // Only the third respondent was asked at all: the first fails on both conditions, the second
  // still lacks an age. Leaving ready out then counts as a no, while answering it with true
  // doesn't.
  expect([{}, { ill: 'no' }, { ill: 'no', age: 18 }].map(holds)).toEqual([false, false, true]);
  expect(holds({ ill: 'no', age: 18, ready: true })).toBe(false);
});

it('a choice that another app stores by a code takes it along to its new place', () => {
  const yesNo = [
    { value: 1, text: 'Yes' },
    { value: 0, text: 'No' },
  ];
  // The first step writes "no" over the choice with the code 1. The second starts from that
  // result, and "yes" must still get the 1 back, whatever the case of the letters.
  const noNo = relabelled(yesNo, yesNo, 0, 'no');
  expect(relabelled(noNo, noNo, 1, 'yes')).toEqual([
    { value: 0, text: 'no' },
    { value: 1, text: 'yes' },
  ]);
});

/*
 * Checks the rules for a single item, from the typed text to the payload: dose lines, amounts and
 * units in both languages, name suggestions, recurrence as the clients' apps read it, and defaults
 * that follow the name. The form tests chain withName and withTyped as an editor would, since what
 * counts as filled in depends on the order of those steps.
 */
import { addDays, eachDay } from '@shared/days/civil-day';
import { ruleDaysBetween } from '@shared/rrule/rule-days';
import { rruleFiresOn } from '@shared/supplements/rule-days';
import { parseUnitInput } from '@shared/supplements/units';
import { expect, it } from 'vitest';
import { parseAmountInput, supplementDoseLine, unitInputText } from './dose-line';
import { filterSupplementNames } from './filter-supplement-names';
import { itemPayload, repeatsOf, toItemForm, withName, withTyped } from './item-form';
import { toPlanItemView } from './supplement-records';

/**
 * An empty German form, hence "3,2 g" and "Messlöffel" below. The tests can share it because
 * withName and withTyped return new forms.
 */
const BLANK = toItemForm(undefined, 'de');

// An amount of exactly 1 takes the singular. "Stück" has no forms in the table, so it is trimmed
// and reads the same in both languages. Without an amount the unit is left out, and only the
// active dose remains.
it.each([
  [
    { amount: 2, unit: 'capsules', dosage: '300 mg' },
    '2 Kapseln à 300 mg',
    '2 capsules (300 mg each)',
  ],
  [{ amount: 1, unit: 'capsules' }, '1 Kapsel', '1 capsule'],
  [{ amount: 1.5, unit: ' Stück ' }, '1,5 Stück', '1.5 Stück'],
  [{ amount: 2 }, '2', '2'],
  [{ unit: 'capsules', dosage: '300 mg' }, '300 mg', '300 mg'],
  [{}, null, null],
])('describes the dose %o', (item, de, en) => {
  expect([supplementDoseLine(item, 'de').line, supplementDoseLine(item, 'en').line]).toEqual([
    de,
    en,
  ]);
});

// Each rule holds a part that the phones don't apply. "FREQ=DAILY;INTERVAL=2;BYDAY=MO;COUNT=5"
// becomes "FREQ=DAILY;INTERVAL=2;COUNT=5", so its five doses come on every second day and not on
// Mondays.
it.each([
  'FREQ=DAILY;BYDAY=MO,WE,FR',
  'FREQ=DAILY;INTERVAL=2;BYDAY=MO;COUNT=5',
  'FREQ=DAILY;BYMONTHDAY=1',
  'FREQ=WEEKLY;INTERVAL=2;BYMONTH=3;BYDAY=SU,MO;WKST=SU',
  'FREQ=MONTHLY;BYDAY=MO,TU,WE,TH,FR;BYSETPOS=1',
  'FREQ=MONTHLY;BYMONTH=3;BYMONTHDAY=4',
])('names the days on which the client takes a dose, which another program wrote as %s', (rule) => {
  // The window runs from 2026-10-01 to 2026-11-30 and holds no March, so a BYMONTH=3 left in a
  // rule would make the list of days empty and fail the comparison.
  const [first, last] = ['2026-10-01', addDays('2026-10-01', 60)];
  // The expected days come from the raw rule by way of rruleFiresOn, and the actual ones from the
  // reduced rule by way of ruleDaysBetween. The two must agree day by day.
  const taken = eachDay(first, last).filter((day) => rruleFiresOn(rule, first, day));
  expect(ruleDaysBetween(repeatsOf(rule), first, first, last)).toEqual(taken);
});

it('reads an amount only from a plain number', () => {
  // "1.000" is a thousand in German and one in English, and "1,000" the reverse. The last four
  // texts are no amounts: empty, with a word, negative, and in exponent notation.
  const texts = ['1,5', ' 0.5 ', '1.000', '1,000', '', '2 Kapseln', '-1', '1e3'];
  // An unreadable text gives undefined and drops out of the list, so four numbers remain of the
  // eight texts.
  const read = (language: 'de' | 'en') =>
    texts.flatMap((text) => parseAmountInput(text, language) ?? []);
  expect([read('de'), read('en')]).toEqual([
    [1.5, 0.5, 1000, 1],
    [1.5, 0.5, 1, 1000],
  ]);
});

it("shows a stored unit in the form's language, and stores it however it is typed", () => {
  // A field shows the plural form whatever the amount is, and a unit without forms stays as it was
  // stored.
  expect(['capsules', 'IU', 'Stück'].map((unit) => unitInputText(unit, 'de'))).toEqual([
    'Kapseln',
    'IE',
    'Stück',
  ]);
  // The keys are the units as stored, the values what may be typed for them. The first two
  // spellings of mcg look alike but differ: U+00B5 is the micro sign, U+03BC the Greek letter mu.
  const read = {
    capsules: ['Kapseln', 'kapsel ', 'Capsule'],
    mg: ['mg.', 'Milligramm', 'milligrams'],
    mcg: ['\u00b5g', '\u03bcg', 'Mikrogramm'],
    IU: ['IE', 'I.E.', 'I. E.', 'international units'],
    'billion CFU': ['Mrd. KBE', 'Mrd KBE'],
    Stück: ['Stück '],
  };
  for (const [unit, typed] of Object.entries(read))
    expect(typed.map(parseUnitInput)).toEqual(typed.map(() => unit));
});

// Surrounding blanks and case don't matter, and the complete name "Iron" suggests nothing. "omega
// 3" lacks the hyphen of the names it finds, so containsText has to match it where the prefix test
// fails.
it.each([
  ['  eISEN ', ['Iron']],
  ['Iron', []],
  ['Fischoel', ['Omega-3 (fish oil)']],
  ['Ballaststoffe', ['Psyllium husk', 'Inulin']],
  ['kreatinmonohydrat', ['Creatine monohydrate']],
  [
    'Magnesium',
    ['Magnesium glycinate', 'Magnesium citrate', 'Magnesium L-threonate', 'Magnesium threonate'],
  ],
  ['omega 3', ['Omega-3 (fish oil)', 'Omega-3 (algae)']],
])('suggests for "%s"', (query, names) => expect(filterSupplementNames(query)).toEqual(names));

// "Beetroot" contains "ro" itself, while "Rhodiola" is found only through a term. The limit of 30
// leaves room for both, as the usual eight could cut one off before the comparison.
it('ranks a hit in the name above one in a German term', () => {
  const found = filterSupplementNames('ro', 30).filter((name) => /Beetroot|Rhodiola/.test(name));
  expect(found).toEqual(['Beetroot powder', 'Rhodiola']);
});

// "Magnesium g" is no suggestion, so the 250 mg that "Magnesium" brought disappears again. Whey
// protein is counted in scoops, so it fills amount and unit and leaves the active dose empty.
it("lets an untouched default follow the name, and never the trainer's own dose", () => {
  const magnesium = withName(BLANK, 'Magnesium');
  expect(magnesium.dosage).toBe('250 mg');
  expect(withName(magnesium, 'Magnesium g').dosage).toBe('');
  expect(withName(magnesium, 'Beta-alanine').dosage).toBe('3,2 g');
  expect(withName(magnesium, 'Whey protein')).toMatchObject({
    amount: '1',
    unit: 'Messlöffel',
    dosage: '',
  });
  // Typing into a filled-in field makes the dose the trainer's own, so Zinc brings no default.
  expect(withName(withTyped(magnesium, 'dosage', '90 mg'), 'Zinc').dosage).toBe('90 mg');
  // Changing the amount to 2 also takes over the unit that came with it, which is why the scoops
  // outlive a name that has no default.
  const twoScoops = withTyped(withName(BLANK, 'Whey protein'), 'amount', '2');
  expect(withName(twoScoops, 'Whey protein, vanilla').unit).toBe('Messlöffel');
});

// The usual daily dose may stand beside no amount or beside exactly one piece. Beside two or half
// a capsule it would be read as the strength of each, and grams aren't pieces at all, so it gives
// way.
it.each([
  ['', 'Kapseln', '250 mg'],
  ['1', '', '250 mg'],
  ['1', 'Kapsel', '250 mg'],
  ['2', 'Kapseln', ''],
  ['0,5', 'Kapsel', ''],
  ['1', 'Gramm', ''],
  ['1', 'g/kg', ''],
])('beside the amount "%s %s", a dose that nobody typed is "%s"', (amount, unit, dosage) => {
  const stored = toPlanItemView({ id: 'a', name: 'Magnesium', dosage: '250 mg' });
  // Both forms hold 250 mg as filled in: the first got it from the name, the second because the
  // stored dose equals the usual one and has no amount beside it.
  for (const form of [withName(BLANK, 'Magnesium'), toItemForm(stored, 'en')]) {
    const typed = withTyped(withTyped(form, 'amount', amount), 'unit', unit);
    expect(typed.dosage).toBe(dosage);
    // The form remembers the default while its field is empty, so clearing the amount brings it
    // back.
    expect(withTyped(typed, 'amount', '').dosage).toBe('250 mg');
  }
  // With a stored amount, 250 mg is the strength of one capsule. It has to stay when two are
  // taken.
  const piece = toItemForm({ ...stored, amount: 1, unit: 'capsules' }, 'de');
  expect(withTyped(piece, 'amount', '2').dosage).toBe('250 mg');
  // 300 mg isn't the usual dose of magnesium, so it counts as typed and stays beside any amount.
  const own = toItemForm({ ...stored, dosage: '300 mg' }, 'de');
  expect(withTyped(own, 'amount', '2').dosage).toBe('300 mg');
  expect(withTyped(withTyped(BLANK, 'dosage', '300 mg'), 'amount', '2').dosage).toBe('300 mg');
});

it('clears what was emptied, and gives a template item no times', () => {
  const stored = toPlanItemView({
    id: 'a',
    name: 'Zinc',
    brand: 'Acme',
    rrule_string: 'FREQ=DAILY',
  });
  // The empty time and the repeated 08:00 are there to be dropped, and 20:00 stands first to show
  // that the times get sorted.
  const form = { ...BLANK, name: 'Zinc', scheduledTimes: ['20:00', '', '08:00', '08:00'] };
  const cleared = {
    name: 'Zinc',
    brand: null,
    dosage: null,
    amount: null,
    unit: null,
    comment: null,
  };
  // A new item without a rule sends no rrule_string at all, and a template item no times or
  // category either.
  expect(itemPayload(form, 'template')).toEqual(cleared);
  // The stored item has a rule and the form has none, so an empty text is sent to remove it. The
  // brand becomes null although "Acme" is stored, because the values come from the form alone.
  expect(itemPayload(form, 'plan', stored)).toEqual({
    ...cleared,
    rrule_string: '',
    category: null,
    scheduled_times: ['08:00', '20:00'],
  });
});

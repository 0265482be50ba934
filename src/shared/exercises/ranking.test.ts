/*
 * Pins how exercise search folds text, sorts matches into bands and suggests near misses. The
 * folding cases come first because bands and ranking compare folded text, so a change there shifts
 * the results further down.
 */
import { describe, expect, it } from 'vitest';
import {
  BAND_EXACT,
  BAND_NONE,
  BAND_PREFIX,
  BAND_WEAK,
  BAND_WORD,
  browseOrderExercises,
  exerciseMatchBand,
  rankExercises,
} from './ranking';
import { findSearchHints } from './search-hints';
import { foldExerciseSearchText } from './search-text';

const names = (items: readonly { name: string }[]) => items.map(({ name }) => name);

// Accents, case and outer spaces vanish, 'ß' and 'æ' become two letters, and underscores, slashes
// and long dashes become single spaces.
it.each([
  ['Schrägbankdrücken', 'schragbankdrucken'],
  ['Weiß', 'weiss'],
  ['Søren Æble Łuk', 'soren aeble luk'],
  [' Push_Up / Dip ', 'push up dip'],
  ['T–Bar—Row', 't bar row'],
])('folds %j to %j', (text, folded) => {
  expect(foldExerciseSearchText(text)).toBe(folded);
});

// 'Legpress Bench Press' is a word match because a later 'press' follows a space, even though the
// first sits inside a word. After a bracket it is only weak. A hyphen folds to a space, so the
// joined 'kurzhantelrudern' finds nothing.
it.each([
  ['Press', 'press', BAND_EXACT],
  ['Press Up', 'press', BAND_PREFIX],
  ['Legpress Bench Press', 'press', BAND_WORD],
  ['Legpress', 'press', BAND_WEAK],
  ['Row (press grip)', 'press', BAND_WEAK],
  ['Squat', 'press', BAND_NONE],
  ['Kreuzheben', '  KREUZHEBEN ', BAND_EXACT],
  ['Kurzhantel-Rudern', 'rudern', BAND_WORD],
  ['Kurzhantel-Rudern', 'kurzhantelrudern', BAND_NONE],
  ['Squat', '  ', BAND_EXACT],
])('%j for %j is in band %i', (name, query, band) => {
  expect(exerciseMatchBand({ name }, query)).toBe(band);
});

describe('ranking', () => {
  // 'Press Up' leads its band as foundational, and 'Press Z' stays before 'Press A' as given.
  // 'Legpress' is foundational too but can't leave its weaker band. 'Squat' is missing because
  // 'pre' and 'ss' are separate texts and must not join into a match.
  it('orders by band, then foundational, then as given', () => {
    const items = [
      { name: 'Fly', meta: ['chest press pattern'] },
      { name: 'Legpress', isFoundational: true },
      { name: 'Press Z' },
      { name: 'Press A' },
      { name: 'Press Up', isFoundational: true },
      { name: 'Squat', meta: ['pre', 'ss'] },
      { name: 'Press' },
    ];
    expect(names(rankExercises(items, 'press', (item) => item.meta ?? []))).toEqual([
      'Press',
      'Press Up',
      'Press Z',
      'Press A',
      'Legpress',
      'Fly',
    ]);
  });

  // An exact alias beats a name that only starts with the query.
  it('counts aliases and localized names as names', () => {
    const items = [
      { name: 'Kreuzheben klassisch' },
      { name: 'Deadlift', aliases: ['Kreuzheben'] },
      { name: 'Pull', localizedNames: ['Kreuzheben'] },
    ];
    expect(names(rankExercises(items, 'kreuzheben'))).toEqual([
      'Deadlift',
      'Pull',
      'Kreuzheben klassisch',
    ]);
  });

  // Ranking with a blank query doesn't sort at all. Sorting by own, foundational and label is left
  // to `browseOrderExercises`.
  it("keeps the caller's order when there is no query", () => {
    const items = [
      { name: 'Curl' },
      { name: 'Squat', isFoundational: true },
      { name: 'Bench Press' },
      { name: 'Zercher', isOwn: true },
    ];
    expect(rankExercises(items, ' ')).toEqual(items);
    expect(names(browseOrderExercises(items, (item) => item.name))).toEqual([
      'Zercher',
      'Squat',
      'Bench Press',
      'Curl',
    ]);
  });
});

describe('hints', () => {
  const catalogue = ['Überkopfdrücken', 'Squads', 'Squat', 'Squab', 'Scoot', 'Dip'].map((name) => ({
    id: name,
    name,
  }));

  // The number is the edit distance to the folded name: 'ueberkopfdruecken' has two letters too
  // many, and 'sqat' lacks one of 'squat'. Closer names come first. 'uberkopfdrucke' is already
  // the start of a folded name and gets no hint, nor does a single letter.
  it.each([
    ['ueberkopfdruecken', [['Überkopfdrücken', 2]]],
    ['uberkopfdruken', [['Überkopfdrücken', 1]]],
    [
      'sqat',
      [
        ['Squat', 1],
        ['Squab', 2],
        ['Squads', 3],
      ],
    ],
    ['uberkopfdrucke', []],
    ['x', []],
  ])('for %j', (query, expected) => {
    const hints = findSearchHints(query, catalogue);
    expect(hints.map(({ name, distance }) => [name, distance])).toEqual(expected);
  });
});

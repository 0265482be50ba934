/*
 * Tests how rows of the mirror are normalised, and what is returned and logged when one doesn't
 * fit. The cases run against the real schema registry and replace only the logger's warn with a
 * spy. Resetting the spy clears its recorded calls, but not the memory of warnings that
 * validateRows keeps for the whole run, so a case that expects a warning needs an issue that no
 * earlier batch has reported.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { logger } from '../../../logger';
import { tableSchemaRegistry } from './row-schemas';
import { validateRow, validateRows } from './validate-rows';

/**
 * Fits its schema and needs no conversion, so the cases can add just the columns that they are
 * about.
 */
const profile = {
  id: '6f1d3c1a-0000-4000-8000-000000000001',
  unit_system: 'metric',
  show_unverified_foods: false,
};

describe('queries of the mirror', () => {
  const warn = vi.spyOn(logger, 'warn');
  beforeEach(() => {
    warn.mockImplementation(() => undefined);
  });
  afterEach(() => {
    warn.mockReset();
  });

  it('turn decimal text into numbers and drop what the schema does not name', () => {
    const row = { ...profile, height_cm: '181.5', weight_kg: '', title: null, password_hash: 'x' };
    expect(validateRow('profiles', row)).toEqual({
      ...profile,
      height_cm: 181.5,
      weight_kg: 0,
      title: null,
    });
    // The conversion went into a copy; the row passed in keeps its text.
    expect(row.height_cm).toBe('181.5');
  });

  it('read a JSON column, a list and a number from their text, each for itself', () => {
    const id = profile.id;
    const data = { workouts: [{ name: 'Legs' }] };
    // The name is a number where text is expected, so this row has an issue. Its data column is
    // decoded all the same.
    const template = { id, name: 7, data: JSON.stringify(data) };
    expect(validateRows('workout_templates', [template])).toEqual([{ id, name: 7, data }]);
    const texts = { ...profile, fitness_goals: '["strength"]', years_training: '4.00' };
    expect(validateRow('profiles', texts)).toEqual({
      ...profile,
      fitness_goals: ['strength'],
      years_training: 4,
    });
    // JSON that breaks off can't be decoded, so nothing is converted and the same object comes
    // back.
    const unreadable = { id, data: '{"workouts":[{"na' };
    expect(validateRow('workout_templates', unreadable)).toBe(unreadable);
    warn.mockReset();
  });

  it('return a valid row itself, and a table without schema untouched', () => {
    expect(validateRow('profiles', profile)).toBe(profile);
    const change = { id: 7, anything: [] };
    // Compares the element, because the array around it is a new one.
    expect(validateRows('_pending_changes', [change])[0]).toBe(change);
  });

  it('return an invalid row as stored and warn once per kind of error, without values', () => {
    // A missing column ends the check before any conversion, so height_cm stays the text '181'.
    const { unit_system: _, ...incomplete } = { ...profile, height_cm: '181' };
    const long = { ...profile, title: 'x'.repeat(101) };
    // Three batches with the same table, path and code make one warning.
    for (let read = 0; read < 3; read++) {
      expect(validateRows('profiles', [incomplete, profile])).toEqual([incomplete, profile]);
    }
    expect(validateRows('profiles', [long])[0]).toBe(long);
    expect(warn.mock.calls).toEqual([
      [
        '[Schema] Row validation failed for profiles (1 row(s) this batch; further duplicates suppressed):',
        [{ path: ['unit_system'], code: 'missing' }],
      ],
      [expect.any(String), [{ path: ['title'], code: 'too_big' }]],
    ]);
  });

  // Unlike validateRows, validateRow keeps no record of what it has logged.
  it('of a single row warn every time', () => {
    validateRow('profiles', { id: 'x' });
    validateRow('profiles', { id: 'x' });
    expect(warn).toHaveBeenCalledTimes(2);
  });
});

it('describes a table as a JSON schema', () => {
  const schema = tableSchemaRegistry.get('client_notes')?.toJsonSchema();
  expect(schema).toMatchObject({
    required: ['id'],
    properties: {
      id: { type: 'string', format: 'uuid' },
      is_pinned: { anyOf: [{ type: 'boolean' }, { type: 'null' }] },
    },
  });
});

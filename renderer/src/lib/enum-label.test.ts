/*
 * Pins the order in which a stored value finds its label, against a small German catalogue built
 * here, and the spelling of a token that has no label.
 */
import i18next from 'i18next';
import { describe, expect, it } from 'vitest';
import { enumLabel, humanizeEnumValue } from './enum-label';

const i18n = i18next.createInstance();
// With `initAsync: false` the resources are in place when `init` returns, so nothing has to await
// its promise before the rows run.
void i18n.init({
  lng: 'de',
  initAsync: false,
  resources: {
    de: {
      translation: {
        enums: { phaseIntent: { cut: 'Diät', 'a:b': 'Beides', group: { inner: 'Innen' } } },
        contracts: { status: { active: 'Aktiv', unknown: 'Unbekannt' } },
      },
    },
  },
});

// The token `group` finds an object, which counts as no label, and `phaseIntent` has no `unknown`
// entry, so it ends as "Group"; `legacy_kind` stops earlier, at the `unknown` of its own path.
it.each([
  ['phaseIntent', 'cut', undefined, 'Diät'],
  ['phaseIntent', 'cut', 'ignored', 'Diät'],
  ['contractStatus', 'active', undefined, 'Aktiv'],
  ['contractStatus', 'legacy_kind', undefined, 'Unbekannt'],
  ['phaseIntent', 'a:b', undefined, 'Beides'],
  ['phaseIntent', 'not_started', undefined, 'Not Started'],
  ['phaseIntent', 'not_started', 'Offen', 'Offen'],
  ['phaseIntent', 'group', undefined, 'Group'],
  ['phaseIntent', 'http://x.y', undefined, 'Http://X.Y'],
  ['phaseIntent', '', undefined, ''],
  ['phaseIntent', null, 'Keine', 'Keine'],
])('labels %s "%s" (fallback %s) as "%s"', (name, value, fallback, label) => {
  expect(enumLabel(i18n.t, name, value, fallback)).toBe(label);
});

describe('humanizeEnumValue', () => {
  it.each([
    ['__not__started--yet_', 'Not Started Yet'],
    ['HRV_score', 'HRV Score'],
    ['sleep.deep_phase', 'Sleep.Deep Phase'],
    ['übung_für_äpfel', 'Übung Für Äpfel'],
    ['3rd_party', '3rd Party'],
  ])('reads %s as %s', (value, label) => {
    expect(humanizeEnumValue(value)).toBe(label);
  });
});

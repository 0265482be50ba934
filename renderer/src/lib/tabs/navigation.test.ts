/*
 * Checks where a tab belongs and what it is called: its section, the settings section it shows,
 * its label, and whether a URL fragment describes a popped-out window. Tabs pass through adoptTab
 * first, as those of a saved layout do, so unknown types and title keys are covered too.
 */
import { expect, it } from 'vitest';
import { sectionForTab } from './sections';
import { settingsSectionOf } from './settings-sections';
import { adoptTab, tabLabel } from './tab';
import { getWindowMode } from './window-mode';

// A clientId outweighs the type and moves `workout-template` from workouts to clients, but `help`
// is decided earlier and stays.
it.each([
  ['workout-template', {}, 'workouts'],
  ['workout-template', { clientId: '1' }, 'clients'],
  ['analytics-client', { clientId: '1' }, 'clients'],
  ['help', { clientId: '1' }, 'help'],
  ['nutrition-plan', {}, 'clients'],
  ['recipe', {}, 'nutrition'],
  ['task-templates', {}, 'task-library'],
  ['task-epics', {}, 'tasks'],
  ['contract-templates', {}, 'contract-library'],
  ['contract-detail', {}, 'admin'],
  ['staff-substitutions', {}, 'admin'],
  ['intake-inbox', {}, 'surveys'],
  ['goals-timeline', {}, 'analytics'],
  ['of-another-build', {}, 'overview'],
])('files the tab %s %j under %s', (type, params, section) => {
  expect(sectionForTab(adoptTab({ id: '', title: '', type, params }))).toBe(section);
});

// A missing param means the overview, whereas an unknown name falls back to appearance.
it.each([
  [undefined, 'overview'],
  ['keyboard', 'keyboard'],
  ['shortcuts', 'appearance'],
])('shows for the settings section %s: %s', (param, section) => {
  expect(settingsSectionOf(param)).toBe(section);
});

// A key that the catalogue lacks gives way to the stored title.
it.each([
  ['nav.clients', 'Klienten'],
  ['of.another.build', 'Stored'],
])('labels a tab with the key %s "%s"', (titleKey, label) => {
  const tab = adoptTab({ id: '', type: 'help', params: {}, title: 'Stored', titleKey });
  expect(tabLabel(tab)).toBe(label);
});

const QUERY = 'detached=true&tabId=t&tabType=recipe&recipeId=7';
const POPPED_OUT = {
  isDetached: true,
  tabId: 't',
  tabType: 'recipe',
  tabParams: { recipeId: '7' },
};

// The path, the exact value `true` and a tab id are all required. A missing title is replaced by
// the tab's type.
it.each([
  [`#/detached?${QUERY}&title=Oat+bowl`, { ...POPPED_OUT, title: 'Oat bowl' }],
  [`#/detached?${QUERY}`, { ...POPPED_OUT, title: 'recipe' }],
  [`#/other?${QUERY}`, { isDetached: false }],
  ['#/detached?detached=1&tabId=t&tabType=recipe', { isDetached: false }],
  ['#/detached?detached=true&tabId=&tabType=recipe', { isDetached: false }],
])('reads the window mode of %s', (fragment, mode) => {
  expect(getWindowMode(fragment)).toEqual(mode);
});

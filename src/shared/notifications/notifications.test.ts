/*
 * Checks the path from settings and stored data to what the user gets: whether a banner shows at a
 * given time, and which tab a click opens. Routes are compared as tab addresses, so those cases
 * also run `routeToTabUrl`. The lookups are stubs, one of which always rejects, to cover a mirror
 * that can't answer.
 */
import { expect, it } from 'vitest';
import { DEFAULT_NOTIFICATION_GATE, decideNotification } from './notification-gate';
import { resolveNotificationRoute } from './notification-route';
import { parseTabUrl, routeToTabUrl } from './tab-url';

it.each([
  ['22:00', '08:00', '23:30', false],
  ['22:00', '08:00', '07:59', false],
  ['22:00', '08:00', '08:00', true],
  ['22:00', '08:00', '21:59', true],
  ['08:00:00', '17:00:00', '08:00', false],
  ['08:00', '17:00', '17:00', true],
  ['10:00', '10:00', '10:00', true],
  ['00:00', '24:00', '12:00', true],
  ['', '23:00', '12:00', true],
])('with quiet hours from "%s" to "%s", at %s a banner shows: %s', (from, to, time, show) => {
  const quiet = { quietHoursEnabled: true, quietHoursFrom: from, quietHoursTo: to };
  // A date with a time but no offset is read as local time, which is also what the gate reads, so
  // the cases don't depend on the machine's time zone.
  const at = new Date(`2026-03-04T${time}`);
  expect(decideNotification({ ...DEFAULT_NOTIFICATION_GATE, ...quiet }, at).show).toBe(show);
});

it('reads back the tab addresses that it writes, and sloppy ones', () => {
  const route = { tabType: 'search', params: { 'a&b': 'x=1 + 100% ?' } };
  expect(parseTabUrl(routeToTabUrl(route))).toEqual(route);
  // `%ZZ` can't be decoded and stays as written, the empty pair and the one without a key are
  // dropped, and `b` without "=" gets an empty value.
  expect(parseTabUrl('tab:x?a=%ZZ&&=1&b&c=1+1')?.params).toEqual({ a: '%ZZ', b: '', c: '1+1' });
  expect(['tab:?a=1', 'https://example.org'].map(parseTabUrl)).toEqual([null, null]);
});

const lookups = {
  contractClientId: async (id: string) => (id === 'known' ? 'anna' : null),
  workoutClientId: () => Promise.reject(new Error('The mirror is closed')),
};

it.each([
  ['task_assigned', { task_id: 't' }, 'tab:task-detail?taskId=t'],
  ['task_assigned', { task_id: 7 }, 'tab:task-board'],
  ['client_alert', { contract_id: 'known' }, 'tab:client-detail?clientId=anna'],
  ['focus_missing_entry', { contract_id: 'gone' }, 'tab:client-list'],
  ['client_alert', { contract_id: 'gone', user_id: 'anna' }, 'tab:client-detail?clientId=anna'],
  [
    'survey_completed',
    { survey_id: 's', response_id: '', completion_id: 'c' },
    'tab:survey-responses?surveyId=s&responseId=c',
  ],
  ['survey_completed', ['s'], 'tab:survey-list'],
  ['intake_received', {}, 'tab:intake-inbox'],
  ['session_reminder', { workout_id: 'w' }, 'tab:dashboard'],
  ['promotion', {}, null],
])('leads from %s with %j to %s', async (push_type, data, url) => {
  const metadata = JSON.stringify({ push_type, data });
  // `/elsewhere` isn't a tab address, so the metadata has to decide.
  const route = await resolveNotificationRoute({ action_url: '/elsewhere', metadata }, lookups);
  expect(route && routeToTabUrl(route)).toBe(url);
});

/*
 * Checks the Linux steps by splitting each written text into lines and looking for the whole
 * `Exec` line, so a path that breaks out onto a second line fails.
 */
import { expect, it } from 'vitest';
import { registrationSteps } from './registration-steps';

it.each([
  ['/home/zoë/app', 'Exec=/home/zoë/app %u'],
  ['/my apps/100%/$x', String.raw`Exec="/my apps/100%%/\\$x" %u`],
  ['/a\nExec=evil', String.raw`Exec="/a\nExec=evil" %u`],
])('writes the launcher %j into the menu entry as one argument', (launcher, line) => {
  const app = { flavorId: 'app', appName: 'App', launcher, icon: '/icon.png' };
  const steps = registrationSteps('linux', app, { home: '/home', env: {} });
  expect(steps.flatMap((step) => ('text' in step ? step.text.split('\n') : []))).toContain(line);
});

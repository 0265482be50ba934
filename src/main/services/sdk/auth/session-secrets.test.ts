/*
 * Checks with fake timers that a write the credential store never answers is rejected after the 30
 * seconds of patience.
 */
import { installDesktop } from '@main/platform/current';
import { createStandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { captureLog } from '@main/testing/captured-log';
import { expect, it, onTestFinished, vi } from 'vitest';
import { writeSecret } from './session-secrets';

it('gives up a sign-in whose session a hanging credential store never takes', async () => {
  const desktop = createStandInDesktop();
  desktop.credentialStore.delay = new Promise(() => {});
  onTestFinished(installDesktop(desktop));
  onTestFinished(captureLog().release);
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  // The expectation is attached before the clock moves, otherwise the rejection would occur with
  // nobody handling it.
  const outcome = expect(writeSecret('token', 'x')).rejects.toThrow('Credential store unavailable');
  await vi.advanceTimersByTimeAsync(30_000);
  await outcome;
});

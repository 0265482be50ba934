/*
 * Checks that a wrapped upload settles just like the bare one and reports its kind and outcome,
 * for a stored, a refused and a rejected upload.
 */
import type { UsageSignal } from '@shared/usage/signals';
import { expect, it } from 'vitest';
import { stubBridge } from '@/test/page-bridge';
import { withUploadUsage } from './upload-usage';

const stored = async () => ({ success: true as const, data: 'id' });
const tooLarge = async () => ({ success: false as const, error: 'Too large', status: 413 });
/**
 * The message holds the file name, so the last check also covers the text of errors.
 */
const broken = () => Promise.reject(new Error('Anna.pdf is gone'));

it.each([
  ['Anna.JPG', stored, 'photo', 'completed', 'ok'],
  ['Anna.mov', tooLarge, 'video', 'failed', 'limit'],
  ['Anna.pdf', broken, 'file', 'failed', 'error'],
])('reports the upload of %s without its name', async (name, upload, kind, result, outcome) => {
  const sent: UsageSignal[] = [];
  stubBridge({ productUsageSignal: async (signal: UsageSignal) => void sent.push(signal) });
  // `allSettled` turns a rejection into a value, so the failing case can be compared like the
  // others.
  const [wrapped, plain] = await Promise.allSettled([withUploadUsage(name, upload), upload()]);
  expect(wrapped).toEqual(plain);
  expect(sent).toMatchObject([
    { kind: 'flow_start', name: 'media_upload', props: { kind } },
    { kind: 'flow_end', result, props: { outcome } },
    { kind: 'feature', name: 'media_upload_finished', props: { kind, outcome } },
  ]);
  expect(JSON.stringify(sent)).not.toContain('Anna');
});

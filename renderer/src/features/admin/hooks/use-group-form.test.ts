import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ok } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { clientGroupOf } from '../lib/client-groups';
import { useGroupForm } from './use-group-form';

signedIn();

it("leaves a colleague's switches alone when a group is saved", async () => {
  const opened = { id: 'group', name: 'Rehab', feature_settings: { workout: true, habits: true } };
  const stored = { ...opened, feature_settings: { workout: true, habits: false } };
  const update = vi.fn(async () => ok(stored));
  vi.stubGlobal('api', { entity: () => ({ get: async () => ok(stored), update }) });
  const group = clientGroupOf(opened as never);
  const { result } = renderHook(() => useGroupForm(group, () => {}), withCache());
  act(() => result.current.edit({ feature_settings: { workout: false, habits: true } }));
  act(() => result.current.submit());
  await waitFor(() =>
    expect(update).toHaveBeenCalledWith('group', {
      feature_settings: { workout: false, habits: false },
    }),
  );
});

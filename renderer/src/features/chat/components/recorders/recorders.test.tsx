import { act, render } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { VideoRecorder } from './video-recorder';
import { VoiceRecorder } from './voice-recorder';

afterEach(() => vi.unstubAllGlobals());

it.each([
  ['camera', VideoRecorder],
  ['microphone', VoiceRecorder],
])('releases a %s that is granted after closing', async (_device, Recorder) => {
  let grant = (_stream: object) => {};
  const getUserMedia = () => new Promise((resolve) => (grant = resolve));
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } });
  render(<Recorder onSend={vi.fn()} onCancel={vi.fn()} isSending={false} />).unmount();

  const stop = vi.fn();
  await act(async () => grant({ getTracks: () => [{ stop }] }));
  expect(stop).toHaveBeenCalledOnce();
});

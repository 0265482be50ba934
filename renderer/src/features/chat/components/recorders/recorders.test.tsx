/*
 * Tests the moments at which a recording begins and ends: a device granted too late, other media
 * that is playing, and a double click on the stop button. Neither a real device nor a real
 * MediaRecorder is involved, as both are replaced by small stubs that the tests drive by hand.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { refuseStrayPresses } from '@/lib/input/double-click';
import { record } from '../../lib/capture';
import { VideoRecorder } from './video-recorder';
import { VoiceRecorder } from './voice-recorder';

afterEach(() => vi.unstubAllGlobals());

it.each([
  ['camera', VideoRecorder],
  ['microphone', VoiceRecorder],
])('releases a %s that is granted after closing', async (_device, Recorder) => {
  // Holds the resolve function of the open request, so that the test can grant the device after
  // the recorder is gone.
  let grant = (_stream: object) => {};
  const getUserMedia = () => new Promise((resolve) => (grant = resolve));
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } });
  render(<Recorder onSend={vi.fn()} onCancel={vi.fn()} isSending={false} />).unmount();

  const stop = vi.fn();
  // The stream arrives when no component is left to use it. Its track must be stopped all the
  // same, or the device would stay on.
  await act(async () => grant({ getTracks: () => [{ stop }] }));
  expect(stop).toHaveBeenCalledOnce();
});

class Microphone {
  readonly state = 'recording';
  onstop: (() => void) | undefined;
  start() {}
  /**
   * Calls onstop at once, where a real recorder fires it later, so the tests need no waiting.
   */
  stop() {
    this.onstop?.();
  }
}

it('pauses a message that plays, and not the camera, before it records', () => {
  vi.stubGlobal('MediaRecorder', Microphone);
  const pause = vi.spyOn(HTMLMediaElement.prototype, 'pause').mockReturnValue();
  const [message, camera] = [document.createElement('audio'), document.createElement('video')];
  // A video that shows a live stream has a srcObject, as the preview in VideoRecorder does. The
  // audio element has none.
  Object.defineProperty(camera, 'srcObject', { value: {} });
  document.body.append(message, camera);
  record({} as MediaStream, {
    mimeType: 'audio/webm',
    chunkMs: 100,
    onSecond: vi.fn(),
    onDone: vi.fn(),
  }).discard();
  // The contexts are the elements on which pause was called, so this also fails if the camera was
  // paused.
  expect(pause.mock.contexts).toEqual([message]);
  message.remove();
  camera.remove();
});

it('sends nothing with the second press of the double click that ends a recording', () => {
  refuseStrayPresses();
  vi.stubGlobal('MediaRecorder', Microphone);
  const send = vi.fn();
  let step: () => void = send;
  render(
    <button type="button" onClick={() => step()}>
      go on
    </button>,
  );
  const onDone = () => (step = send);
  const options = { mimeType: 'audio/webm', chunkMs: 100, onSecond: vi.fn(), onDone };
  // The first press ends the recording, and onDone then puts send behind the same button, as
  // VoiceRecorder does when it turns to review.
  step = record({} as MediaStream, options).stop;
  for (const detail of [1, 2]) {
    fireEvent.mouseDown(screen.getByRole('button'), { detail });
    fireEvent.click(screen.getByRole('button'), { detail });
  }
  // Proves that the first press did stop the recording. Without it, the next check would also pass
  // if no press had worked.
  expect(step).toBe(send);
  expect(send).not.toHaveBeenCalled();
});

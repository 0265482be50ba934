/*
 * Lets a page minimize, maximize, close, resize and inspect a window. Each request acts on the
 * window handed in with it, so a page passes no window id.
 */
import { z } from 'zod';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

/**
 * The limit applies before the rounding: 0.6 is refused although it would round to 1, while 800.5
 * passes and becomes 801.
 */
const pixels = z.number().min(1).transform(Math.round);

/** A page controls its own window, and no other. */
export class WindowIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    minimizeWindow: {
      label: 'Minimize window',
      open: true,
      run: (_, { window }) => window.minimize(),
    },
    maximizeWindow: {
      label: 'Maximize window',
      open: true,
      // One request serves both directions, so a page needn't know the current state before it
      // asks.
      run: (_, { window }) => (window.maximized ? window.restore() : window.maximize()),
    },
    closeWindow: {
      label: 'Close window',
      open: true,
      // Waits for the close, but drops its result, so the page learns nothing from the answer's
      // data.
      run: async (_, { window }) => void (await window.close()),
    },
    setResizable: {
      label: 'Set window resizable',
      open: true,
      args: z.tuple([z.boolean()]),
      run: ([resizable], { window }) => window.setResizable(resizable),
    },
    setSize: {
      label: 'Set window size',
      open: true,
      args: z.tuple([pixels, pixels]),
      run: ([width, height], { window }) => window.setSize({ width, height }),
    },
    getWindowState: {
      label: 'Get window state',
      open: true,
      run: (_, { window }) => ({ maximized: window.maximized, fullscreen: window.fullscreen }),
    },
  };
}

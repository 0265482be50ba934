/*
 * Reads and sets the language, the theme and the wording of the crash dialog. The schemas refuse
 * unknown values before a handler runs, so what was in force stays. Language and theme are passed
 * on to the window modules, which tell the other windows.
 */
import { LANGUAGES } from '@shared/text/language';
import { z } from 'zod';
import { logger } from '../../../logger';
import { shownTheme, showTheme } from '../../../windows/appearance';
import { setCrashDialogText } from '../../../windows/crash-dialog-text';
import { showLanguage, shownLanguage } from '../../shown-language';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

/**
 * Needs one character that isn't white space: " " is refused, while " Quit " passes with its
 * spaces.
 */
const text = z.string().regex(/\S/);

/**
 * The texts are accepted as a set: one missing or blank entry rejects them all, so the dialog
 * never mixes old and new wording.
 */
const crashDialogText = z.object({
  rendererCrashedTitle: text,
  rendererCrashedMessage: text,
  rendererCrashedReload: text,
  rendererCrashedQuit: text,
  unresponsiveTitle: text,
  unresponsiveMessage: text,
  unresponsiveWait: text,
  unresponsiveReload: text,
});

/** Language and theme. They belong to the device, so no account is needed. */
export class AppearanceIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    getLanguage: { label: 'Get language', open: true, run: shownLanguage },
    setLanguage: {
      label: 'Set language',
      open: true,
      args: z.tuple([z.enum(LANGUAGES)]),
      run: ([language]) => showLanguage(language),
    },
    setCrashDialogText: {
      label: 'Set crash dialog text',
      open: true,
      args: z.tuple([crashDialogText]),
      run: ([texts]) => setCrashDialogText(texts),
      failure: () =>
        logger.warn('[Language] crash dialog text rejected — keeping the previous one'),
    },
    getTheme: { label: 'Get theme', open: true, run: () => ({ theme: shownTheme() }) },
    setTheme: {
      label: 'Set theme',
      open: true,
      args: z.tuple([z.enum(['dark', 'light'], 'Unknown theme')]),
      // Takes the asking window along, because the one that chose the theme is left out when the
      // others are told.
      run: ([theme], { window }) => showTheme(theme, window),
    },
  };
}

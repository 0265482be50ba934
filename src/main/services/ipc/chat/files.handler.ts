/*
 * Answers the page's requests about attachment files: saving recordings and other media
 * temporarily, choosing a file, downloading, reading metadata and opening a cached copy. Each
 * entry of the table joins a schema for the arguments with the function that does the work and the
 * form its failures take. The work itself lies in the attachment and temporary media modules, to
 * which the parsed arguments are handed on in order, so a schema and the function behind it must
 * change together.
 */
import { z } from 'zod';
import { chooseAttachment, downloadMedia, getMediaMetadata } from '../../conversations/attachments';
import { openCachedMedia, saveTempAudioFile, saveTempMediaFile } from '../../files/temporary-media';
import { BaseIpcHandler } from '../base-ipc-handler';
import { refuse } from '../failure';
import type { RequestTable } from '../request-table';
import { chatFailure, optional, plainFailure, thenTrue } from './chat-frame';

/**
 * Binary content has to arrive as a Uint8Array; a plain array of numbers or a string is rejected.
 */
const bytes = z.instanceof(Uint8Array);
const text = optional(z.string());
const filters = z.array(z.object({ name: z.string(), extensions: z.array(z.string()) }));

export class ChatFilesIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    chatSaveTempAudioFile: {
      label: 'Failed to save audio file',
      args: z.tuple([bytes, text]),
      run: async (args) => ({ filePath: await saveTempAudioFile(...args) }),
      failure: plainFailure,
    },
    chatSaveTempMediaFile: {
      label: 'Failed to save media file',
      args: z.tuple([bytes, text, text]),
      run: async (args) => ({ filePath: await saveTempMediaFile(...args) }),
      failure: plainFailure,
    },
    chatOpenFileDialog: {
      label: 'Failed to open file dialog',
      args: z.tuple([optional(z.object({ filters: optional(filters) }))]),
      // Closing the dialog without a choice is answered as a failure with a fixed text, so a
      // successful answer has a real path in it.
      run: async ([options], { window }) => {
        const filePath = await chooseAttachment(window, options?.filters);
        return filePath ? { filePath } : refuse({ success: false, error: 'No file selected' });
      },
      failure: plainFailure,
    },
    chatDownloadMedia: {
      label: 'Failed to download media',
      args: z.tuple([z.string(), text, text]),
      // The account goes along because a download can outlast the session: files.test.ts expects
      // nothing to be saved once that account has signed out.
      run: ([source, fileName, title], { account, window }) =>
        downloadMedia(account, { source, fileName, title, parent: window }),
      failure: plainFailure,
    },
    chatGetMediaMetadata: {
      label: 'Could not load attachment metadata',
      // Open, so that a missing session is reported with its status 401.
      open: true,
      args: z.tuple([z.string('Invalid media ID')]),
      run: ([mediaId]) => getMediaMetadata(mediaId),
      failure: chatFailure,
    },
    chatOpenCachedMedia: {
      label: 'Failed to open file',
      args: z.tuple([z.string(), text]),
      run: (args) => thenTrue(openCachedMedia(...args)),
      failure: plainFailure,
    },
  };
}

/*
 * Wraps an upload so that its start, end and outcome are reported while its response or error
 * reaches the caller unchanged.
 */
import type { IpcResponse } from '@shared/core/ipc-response';
import type { UsageOutcome } from '@shared/usage/catalogue';
import { beginUsageFlow, trackUsage, usageOutcomeOf } from './reporting';

/**
 * Only the last extension counts, in any case: 'a.JPG' is a photo, 'a.jpg.pdf' a file.
 */
function mediaKindOf(path: string) {
  if (/\.(?:jpe?g|png|gif|webp|avif|hei[cf]|bmp|tiff?)$/i.test(path)) return 'photo';
  return /\.(?:mp4|m4v|mov|webm|mkv|avi)$/i.test(path) ? 'video' : 'file';
}

/**
 * Reports an upload as one flow. Of the file it reports only the kind, taken from its extension.
 */
export async function withUploadUsage<T>(
  filePath: string,
  upload: () => Promise<IpcResponse<T>>,
): Promise<IpcResponse<T>> {
  const kind = mediaKindOf(filePath);
  const flow = beginUsageFlow('media_upload', { kind });
  const finish = (outcome: UsageOutcome) => {
    if (outcome === 'ok') flow.complete();
    else flow.fail(outcome);
    trackUsage('media_upload_finished', { kind, outcome });
  };
  try {
    const response = await upload();
    // A refusal resolves instead of rejecting. `usageOutcomeOf` reads `message`, so the error text
    // is passed under that name; status 413 gives 'limit'.
    finish(response.success ? 'ok' : usageOutcomeOf({ ...response, message: response.error }));
    return response;
  } catch (error) {
    finish(usageOutcomeOf(error));
    throw error;
  }
}

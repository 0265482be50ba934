import { open } from 'node:fs/promises';
import { extname } from 'node:path';
import type { FileSelectOptions } from '@shared/bridge/members/files';
import { CHAT_UPLOAD_MIME_BY_EXTENSION } from '@shared/chat/media';
import { desktop } from '../../platform/current';
import type { DesktopWindow } from '../../platform/desktop';
import { rememberIssuedPaths } from './issued-paths';
import { SNIFFED_BYTES, sniffMediaMimeType } from './sniff-media-type';

const typeOf = (extension: string) => CHAT_UPLOAD_MIME_BY_EXTENSION.get(extension) ?? '';

/** Whether files of this kind are opened or heard, not looked at. */
const isOnlySent = (kind: string) =>
  kind === '*' || /^(application|audio|text)\//.test(typeOf(kind));

async function startsLikePicture(path: string): Promise<boolean> {
  const file = await open(path);
  try {
    const { buffer, bytesRead } = await file.read(Buffer.alloc(SNIFFED_BYTES), 0, SNIFFED_BYTES, 0);
    return sniffMediaMimeType(buffer.subarray(0, bytesRead))?.startsWith('image/') ?? false;
  } finally {
    await file.close();
  }
}

/**
 * The system's dialog also offers "All files", and programs name a photo like another kind, or not
 * at all. What the windows are to show in place of an earlier picture has to be one that they can
 * show, whatever its name.
 */
async function refuseOtherKinds(paths: readonly string[], kinds: readonly string[]): Promise<void> {
  if (kinds.length === 0 || kinds.some(isOnlySent)) return;
  for (const path of paths) {
    const kind = extname(path).slice(1).toLowerCase();
    // Of a video, or a rare kind of picture, the beginning tells us too little.
    const goesByName = kinds.includes(kind) && !typeOf(kind).startsWith('image/');
    if (!goesByName && !(await startsLikePicture(path)))
      throw new Error(`Not one of the possible kinds: ${kinds.join(', ')}`);
  }
}

/** Asks the user for files, which may then be uploaded. None when they cancel. */
export async function chooseFiles(
  parent: DesktopWindow,
  options: FileSelectOptions = {},
): Promise<readonly string[]> {
  const paths = (await desktop().dialogs.open({ ...options, parent })) ?? [];
  await refuseOtherKinds(
    paths,
    (options.filters ?? []).flatMap(({ extensions }) => extensions),
  );
  rememberIssuedPaths(paths);
  return paths;
}

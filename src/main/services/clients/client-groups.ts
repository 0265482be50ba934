/*
 * Counts the members of client groups in the local mirror, and changes a client's group or a
 * group's image on the server. Both writes go to the server first and then bring the mirror up to
 * date through `mirrorGroupWrite`, from the rows in the response or by a pull. They resolve after
 * that step, so a failed mirror update rejects although the server has already accepted the
 * change.
 */
import type { ClientGroupChange } from '@shared/bridge/members/client-groups';
import { asRecord, textOrNull } from '@shared/core/guards';
import type { TableName } from '@shared/sdk/schema/tables';
import { z } from 'zod';
import { type UploadKind, UploadRefused, uploadMedia } from '../files/multipart-upload';
import type { MirrorReader } from '../persistence/reader/mirror-reader';
import { callEndpoint } from '../sdk/call-endpoint';
import type { CapturedIdentity } from '../sdk/identity-guard';
import { applySyncRowsOrPull } from '../sync/server-commands';

const GROUP_IMAGE_MAX_BYTES = 10 * 2 ** 20;

const GROUP_IMAGE: UploadKind = {
  maxBytes: GROUP_IMAGE_MAX_BYTES,
  tooLarge: `Image is too large. Maximum is ${GROUP_IMAGE_MAX_BYTES / 2 ** 20} MiB.`,
  // Extensions outside the list count as JPEG: `png` gives `image/png`, while `jpg` and `jpeg`
  // give `image/jpeg`.
  typeOf: (extension) =>
    ['png', 'gif', 'webp'].includes(extension) ? `image/${extension}` : 'image/jpeg',
};

const groupSize = z.object({ group_id: z.string(), size: z.number() });

/** The number of members of each group that has any. */
export function groupSizes(reader: MirrorReader): Readonly<Record<string, number>> {
  // Clients without a group are filtered out; their null `group_id` would not fit the row schema.
  const sizes = reader.aggregate({
    from: { client_group_memberships: { group_id: { not: null } } },
    sql: 'SELECT group_id, count(*) AS size FROM client_group_memberships GROUP BY group_id',
    row: groupSize,
  });
  // A group without members has no entry, so a lookup gives undefined rather than 0.
  return Object.fromEntries(sizes.map(({ group_id, size }) => [group_id, size]));
}

/** Unlike other writes, these pull also when `sync_rows` merely lacks their table. */
function mirrorGroupWrite(response: unknown, table: TableName) {
  // An empty array counts as rows, so a response that lists no changes for the table causes no
  // pull.
  const hasRows = Array.isArray(asRecord(asRecord(response).sync_rows)[table]);
  return applySyncRowsOrPull(hasRows ? response : undefined, [table]);
}

/** Null takes the client out of their group. The group must have reached the server. */
export async function assignClientGroup(
  clientId: string,
  groupId: string | null,
): Promise<ClientGroupChange> {
  const response = await callEndpoint('PUT /api/v1/clients/:clientId/group', {
    params: { clientId },
    body: { group_id: groupId },
  });
  await mirrorGroupWrite(response, 'client_group_memberships');
  // `group_id` comes last, so the requested group wins over a value in the response.
  return { ...asRecord(response), group_id: groupId };
}

/** Returns the image's address. */
export async function uploadGroupImage(
  account: CapturedIdentity,
  groupId: string,
  filePath: string,
): Promise<string> {
  const media = asRecord(await uploadMedia(filePath, account.assertSame, GROUP_IMAGE));
  // `url` is preferred, and `storage_url` is used when it holds no text.
  const imageUrl = textOrNull(media.url) ?? textOrNull(media.storage_url);
  if (!imageUrl) throw new UploadRefused('Upload response has no image URL');
  // The upload has to come first because its response supplies the address. If it fails, the group
  // keeps its former image.
  const response = await callEndpoint('PUT /api/v1/client-groups/:groupId/image', {
    params: { groupId },
    body: { image_url: imageUrl },
  });
  await mirrorGroupWrite(response, 'client_groups');
  return imageUrl;
}

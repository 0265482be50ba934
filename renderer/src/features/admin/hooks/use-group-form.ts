/*
 * Holds the draft of a client group and saves it by create or update, depending on whether a group
 * was passed in. The draft form is given validate and save; save writes the row first, then
 * uploads a chosen picture under the saved row's id, and then closes. The file picker only puts a
 * path into the draft.
 */
import { useTranslation } from 'react-i18next';
import { useDraftForm } from '@/hooks/use-draft-form';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { ipc } from '@/lib/ipc';
import { trackUsage } from '@/lib/usage/reporting';
import {
  type ClientGroup,
  type ClientGroupInput,
  groupInputOf,
  groupNameProblem,
  MAX_GROUP_NAME_LENGTH,
  trimmedGroup,
} from '../lib/client-groups';
import {
  useCreateClientGroup,
  useUpdateClientGroup,
  useUploadGroupImage,
} from './use-client-groups';

const IMAGES = { filters: [{ name: 'Images', extensions: ['png', 'jpg', 'jpeg', 'webp'] }] };

export type GroupFormState = ReturnType<typeof useGroupForm>;

interface GroupDraft extends ClientGroupInput {
  /** A chosen picture stays a path until the group is saved. */
  readonly imagePath?: string | undefined;
}

/** The draft of a new or an existing group, which has to be up to date. */
export function useGroupForm(group: ClientGroup | undefined, onClose: () => void) {
  const { t } = useTranslation();
  const create = useCreateClientGroup();
  // Hooks can't be called conditionally, so both mutations are set up for each form, and save
  // picks the one that fits.
  const update = useUpdateClientGroup(group?.id ?? '');
  const upload = useUploadGroupImage();
  const form = useDraftForm<GroupDraft>({
    initial: groupInputOf(group),
    shared: ['name', 'abbreviation', 'description'],
    validate({ name }) {
      const problem = groupNameProblem(name);
      return {
        name:
          problem !== null &&
          t(`admin.clientGroups.form.${problem}`, { max: MAX_GROUP_NAME_LENGTH }),
      };
    },
    // imagePath is split off so that it isn't sent with the group's fields. A rejected create or
    // update ends save early, which skips the usage event, the upload and the closing.
    async save({ imagePath, ...input }, before) {
      const data = trimmedGroup(input);
      const saved = group
        ? await update.mutateAsync([data, before])
        : await create.mutateAsync(data);
      if (!group) trackUsage('client_group_created');
      // The group is saved, so the form closes whatever becomes of the picture.
      if (saved && imagePath)
        await upload.mutateAsync({ groupId: saved.id, filePath: imagePath }).catch(() => {});
      onClose();
    },
    discard: onClose,
  });
  const picker = useIpcMutation(() => ipc.files.select(IMAGES), {
    // An empty selection leaves path undefined, and the draft stays as it was.
    onSuccess: ([path]) => path && form.change({ imagePath: path }),
  });
  return {
    ...form,
    storedImage: form.values.image_url === null ? null : group?.image_url,
    isBusy: form.isSaving || picker.isPending,
    chooseImage: () => picker.mutate(),
    // Drops a path that was just chosen. image_url becomes null only if the group has a stored
    // picture, so a new group's draft gains no such change.
    removeImage: () =>
      form.change({ imagePath: undefined, ...(group?.image_url && { image_url: null }) }),
  };
}

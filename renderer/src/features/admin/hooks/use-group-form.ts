import { useState } from 'react';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { ipc } from '@/lib/ipc';
import { trackUsage } from '@/lib/usage/reporting';
import {
  type ClientGroup,
  type ClientGroupInput,
  groupChanges,
  groupInputOf,
  groupNameProblem,
  trimmedGroup,
} from '../lib/client-groups';
import {
  useCreateClientGroup,
  useUpdateClientGroup,
  useUploadGroupImage,
} from './use-client-groups';

const IMAGES = { filters: [{ name: 'Images', extensions: ['png', 'jpg', 'jpeg', 'webp'] }] };

export type GroupFormState = ReturnType<typeof useGroupForm>;

/** The draft of a new or an existing group. A chosen picture stays a path until the group is saved. */
export function useGroupForm(group: ClientGroup | undefined, onSaved: () => void) {
  const [input, setInput] = useState(() => groupInputOf(group));
  const [imagePath, setImagePath] = useState<string>();
  const [wasSubmitted, setSubmitted] = useState(false);
  const create = useCreateClientGroup();
  const update = useUpdateClientGroup(group?.id ?? '');
  const upload = useUploadGroupImage();
  const picker = useIpcMutation(() => ipc.files.select(IMAGES), {
    onSuccess: ([path]) => path && setImagePath(path),
  });
  const edit = (changes: Partial<ClientGroupInput>) =>
    setInput((before) => ({ ...before, ...changes }));
  const problem = groupNameProblem(input.name);

  function afterSave(saved: { readonly id: string } | null): void {
    if (!group) trackUsage('client_group_created');
    // The group is saved, so the form closes whatever becomes of the picture.
    if (saved && imagePath)
      upload.mutate({ groupId: saved.id, filePath: imagePath }, { onSettled: onSaved });
    else onSaved();
  }

  return {
    input,
    edit,
    nameProblem: wasSubmitted ? problem : null,
    imagePath,
    storedImage: input.image_url === null ? null : group?.image_url,
    busy: [create, update, upload, picker].some(({ isPending }) => isPending),
    chooseImage: () => picker.mutate(),
    removeImage() {
      setImagePath(undefined);
      if (group?.image_url) edit({ image_url: null });
    },
    submit() {
      setSubmitted(true);
      if (problem) return;
      const data = trimmedGroup(input);
      if (group) update.mutate(groupChanges(data, group), { onSuccess: afterSave });
      else create.mutate(data, { onSuccess: afterSave });
    },
  };
}

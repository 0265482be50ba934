import type { ParticipantRole } from '@/lib/chat/view-models';

interface Standing {
  readonly isGroup: boolean;
  /** Undefined while the participants are unknown. */
  readonly myRole: ParticipantRole | undefined;
}

export const canPinInConversation = ({ isGroup, myRole }: Standing) =>
  !isGroup || myRole === 'admin';

/** Never a direct conversation: that would take the other side's history too. */
export const canDeleteConversation = ({
  isGroup,
  myRole,
  createdBy,
  currentUserId,
}: Standing & { readonly createdBy: string | null; readonly currentUserId: string | undefined }) =>
  isGroup && Boolean(currentUserId) && (myRole === 'admin' || createdBy === currentUserId);

/*
 * Lists pending invitations in a strip and lets the user accept them one at a time. The list is
 * fetched once on mounting and then lives in this component's state: an accepted invitation is
 * taken out locally, without asking the server again. When the list is empty, nothing is rendered.
 */
import type { PendingInvitation } from '@shared/bridge/members/invitations';
import { useEffect, useState } from 'react';
import { Button } from '@/components/ui/button';
import { GlyphButton } from '@/components/ui/glyph-button';
import { ipc } from '@/lib/ipc';
import { BannerStrip } from './banner-strip';

const ACCEPT_FAILED = 'Failed to accept invitation';

/**
 * A role that has no label here is shown under its stored name.
 */
const ROLE_LABELS: Readonly<Record<string, string>> = {
  owner: 'Owner',
  admin: 'Admin',
  manager: 'Manager',
  trainer: 'Trainer',
  client: 'Client',
};

/** Invitations of the signed-in user into other companies, as they were when the window opened. */
export function PendingInvitationsBanner() {
  const [invitations, setInvitations] = useState<readonly PendingInvitation[]>([]);
  // Set while an acceptance is running. It puts the spinner on that row and disables the buttons
  // of all rows, so no two acceptances overlap.
  const [acceptingId, setAcceptingId] = useState<string>();
  const [error, setError] = useState<string>();
  useEffect(() => {
    // A failed or rejected request leaves the list empty, so the banner stays away without a
    // message.
    ipc.invitations.listPending().then(
      (result) => setInvitations((result.success && result.data) || []),
      () => {},
    );
  }, []);
  // Must stay below the hooks, which React needs to run in the same order on each render.
  if (invitations.length === 0) return null;

  async function accept(id: string) {
    setAcceptingId(id);
    setError(undefined);
    try {
      const result = await ipc.invitations.accept(id);
      // Filters the list as it is when the answer arrives; the one captured at the click may be
      // outdated by then.
      if (result.success) setInvitations((all) => all.filter((each) => each.id !== id));
      else setError(result.error || ACCEPT_FAILED);
    } catch {
      setError(ACCEPT_FAILED);
    } finally {
      // Runs after success, refusal and exception alike; otherwise the buttons would stay
      // disabled.
      setAcceptingId(undefined);
    }
  }

  const rows = invitations.map(({ id, company_name, invited_role, invitation_message }) => (
    <li key={id} className="flex h-8 items-center gap-2">
      <span className="shrink-0 font-medium">{company_name}</span>
      <span className="shrink-0 text-foreground-muted">
        as {ROLE_LABELS[invited_role] ?? invited_role}
      </span>
      <span title={invitation_message} className="flex-1 truncate text-foreground-subtle">
        {invitation_message}
      </span>
      <Button
        variant="secondary"
        size="sm"
        loading={acceptingId === id}
        disabled={acceptingId !== undefined}
        onClick={() => accept(id)}
      >
        Accept
      </Button>
    </li>
  ));
  // Dismissing only empties the local list. Nothing is sent, so the invitations stay unanswered.
  return (
    <BannerStrip
      icon="user-plus"
      tone="info"
      action={<GlyphButton icon="close" label="Dismiss" onClick={() => setInvitations([])} />}
      details={
        <>
          <ul>{rows}</ul>
          <p role="alert" className="text-danger-ink">
            {error}
          </p>
        </>
      }
    >
      You have {invitations.length} pending invitation{invitations.length > 1 && 's'}
    </BannerStrip>
  );
}

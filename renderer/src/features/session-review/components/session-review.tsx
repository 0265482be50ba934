/*
 * Joins the session detail to a video overlay through one piece of state: opening a set's video
 * stores its media id and reference, and closing clears them. Both are rendered inside the
 * client's time zone, so clock times below follow the client and not the viewer.
 */
import type { SetVideoReference } from '@shared/chat/set-video-reference';
import { useState } from 'react';
import { ClientZoneContext, useClientTimezone } from '@/hooks/use-client-day';
import { SessionExerciseDetail, type SessionExerciseDetailProps } from './session-exercise-detail';
import { SessionVideoOverlay } from './video/session-video-overlay';

/** A session's detail together with the player for its set videos. */
export function SessionReview(props: Omit<SessionExerciseDetailProps, 'onOpenVideo'>) {
  // Undefined means no overlay. The overlay is keyed by media id, so switching to another video
  // mounts a fresh one and no player state carries over.
  const [clip, setClip] = useState<{ mediaId: string; reference?: SetVideoReference }>();
  return (
    <ClientZoneContext value={useClientTimezone(props.clientUserId)}>
      <SessionExerciseDetail
        {...props}
        onOpenVideo={(mediaId, reference) => setClip({ mediaId, reference })}
      />
      {clip && (
        <SessionVideoOverlay
          key={clip.mediaId}
          mediaId={clip.mediaId}
          setVideoReference={clip.reference ?? null}
          onClose={() => setClip(undefined)}
        />
      )}
    </ClientZoneContext>
  );
}

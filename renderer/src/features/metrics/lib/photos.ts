/*
 * Narrows the free pose value of a client's photo to five known ones, with 'other' as fallback.
 */
import type { ClientPhoto } from '@shared/bridge/members/client-media';

export const POSES = ['front', 'side_left', 'side_right', 'back', 'other'] as const;

export type Pose = (typeof POSES)[number];

export const poseOf = ({ pose }: ClientPhoto): Pose =>
  POSES.find((known) => known === pose) ?? 'other';

/*
 * Gives each type of mark its icon and colour classes, and each mark a label.
 */
import type { VideoAnnotation } from '@shared/media/video-annotation';
import type { TFunction } from 'i18next';

export const MARK_LOOK = {
  comment: { icon: 'chat', dot: 'bg-info', ink: 'text-info-ink' },
  voiceover: { icon: 'microphone', dot: 'bg-success', ink: 'text-success-ink' },
  visualCue: { icon: 'crosshair', dot: 'bg-warning', ink: 'text-warning-ink' },
} as const;

/**
 * A comment is labelled with its own words, the other types with their translated name.
 */
export const markText = ({ type, text }: VideoAnnotation, t: TFunction): string =>
  type === 'comment' ? (text ?? '') : t(`clients.sessionDetail.review.${type}`);

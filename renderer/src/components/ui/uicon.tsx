import type { CSSProperties } from 'react';
import { cn } from '@/lib/cn';
import type { IconName } from '@/styles/icon-names';

export type { IconName };

export interface UIconProps {
  name: IconName;
  /** Pixels. */
  size?: number;
  color?: string;
  className?: string;
  /** Announces the glyph as an image of this name; without it the glyph is decorative. */
  label?: string;
  style?: CSSProperties;
  title?: string;
}

/** One glyph of the icon font, in the colour of the text around it. */
export function UIcon({ name, size = 16, color, className, label, style, title }: UIconProps) {
  const voice = label ? { role: 'img', 'aria-label': label } : { 'aria-hidden': true };
  return (
    <i
      {...voice}
      className={cn('icon', `icon-${name}`, className)}
      style={{ fontSize: size, lineHeight: 1, color, ...style }}
      title={title}
    />
  );
}

import { useCachedImage } from '@/hooks/use-cached-image';
import { cn } from '@/lib/cn';
import { type IconName, UIcon } from './uicon';

const SIZES = {
  xs: 'size-6 text-2xs',
  sm: 'size-7 text-2xs',
  md: 'size-8 text-xs',
  lg: 'size-10 text-sm',
} as const;

const HUES = [
  '[--person-hue:20]',
  '[--person-hue:65]',
  '[--person-hue:110]',
  '[--person-hue:160]',
  '[--person-hue:205]',
  '[--person-hue:250]',
  '[--person-hue:295]',
  '[--person-hue:340]',
];

/** The same name always has the same colour. */
function hueOf(name: string): string | undefined {
  let hash = 7;
  for (let i = 0; i < name.length; i++) hash = (Math.imul(hash, 31) + name.charCodeAt(i)) >>> 0;
  return HUES[hash % HUES.length];
}

const firstLetter = (word = ''): string => [...word][0] ?? '';

/** Of the first name and the last, before a remark such as "(left)"; "?" where there is none. */
export function getInitials(name: string | null | undefined): string {
  const words = name?.replace(/ \(.*/, '').trim().split(/\s+/) ?? [];
  const last = words.length > 1 ? words.at(-1) : '';
  return (firstLetter(words[0]) + firstLetter(last)).toUpperCase() || '?';
}

/** A person's picture as an element can show it; nothing while it's absent, loading or failed. */
export const useResolvedAvatarSrc = (url: string | null | undefined): string | undefined =>
  useCachedImage(url, 'profile').src;

export interface AvatarProps {
  src?: string | null;
  name?: string | null;
  size?: keyof typeof SIZES;
  /** Shown where there is no name to take initials from. */
  fallbackIcon?: IconName;
  className?: string;
}

/** A person's picture, else the initials on a colour of their own. */
export function Avatar({ src, name, size = 'md', fallbackIcon, className }: AvatarProps) {
  const { src: address, onError } = useCachedImage(src, 'profile');
  const look = cn('shrink-0 select-none rounded-full', SIZES[size], className);
  if (address) {
    return <img src={address} alt="" onError={onError} className={cn('object-cover', look)} />;
  }
  const initials = getInitials(name);
  return (
    <span
      aria-hidden
      className={cn(
        'person-tint inline-grid place-items-center font-medium leading-none',
        name ? hueOf(name) : '[--person-hue:250]',
        look,
      )}
    >
      {initials === '?' && fallbackIcon ? <UIcon name={fallbackIcon} /> : initials}
    </span>
  );
}

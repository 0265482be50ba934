import { Button, type ButtonProps } from './button';
import { type IconName, UIcon } from './uicon';

export interface GlyphButtonProps extends Omit<ButtonProps, 'size' | 'children' | 'title'> {
  icon: IconName;
  /** What it does, as tooltip and as its name. */
  label: string;
}

/** The small button of rows and headers. */
export const GlyphButton = ({ icon, label, variant = 'ghost', ...rest }: GlyphButtonProps) => (
  <Button
    type="button"
    {...rest}
    variant={variant}
    size="icon"
    title={label}
    aria-label={rest['aria-label'] ?? label}
    className="size-6"
  >
    <UIcon name={icon} size={14} />
  </Button>
);

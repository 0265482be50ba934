import { Button, type ButtonProps } from '@/components/ui/button';
import { type IconName, UIcon } from '@/components/ui/uicon';

/** A quiet button with a glyph, for a section's head or a table's foot. */
export const RowAction = ({ icon, children, ...rest }: ButtonProps & { icon: IconName }) => (
  <Button type="button" variant="ghost" size="sm" {...rest}>
    <UIcon name={icon} size={14} />
    {children}
  </Button>
);

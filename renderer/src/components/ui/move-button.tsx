import { GlyphButton } from './glyph-button';

interface MoveButtonProps {
  direction: 'up' | 'down';
  label: string;
  isPossible: boolean;
  onMove: () => void;
}

/** Moves a row by one place. */
export const MoveButton = ({ direction, label, isPossible, onMove }: MoveButtonProps) => (
  <GlyphButton icon={`arrow-${direction}`} label={label} disabled={!isPossible} onClick={onMove} />
);

import { useEffect, useRef } from 'react';
import { type IconName, UIcon } from '@/components/ui/uicon';

interface FinderOptionProps {
  id: string;
  icon: IconName;
  label: string;
  /** Its first occurrence in the label is emphasised. */
  query: string;
  description?: string | undefined;
  /** At the right end. */
  hint?: string | undefined;
  selected: boolean;
  onSelect: () => void;
  onChoose: () => void;
}

export function FinderOption({
  id,
  icon,
  label,
  query,
  description,
  hint,
  selected,
  onSelect,
  onChoose,
}: FinderOptionProps) {
  const ref = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (selected) ref.current?.scrollIntoView({ block: 'nearest' });
  }, [selected]);
  return (
    // biome-ignore lint/a11y/useFocusableInteractive lint/a11y/useKeyWithClickEvents: the field keeps the focus and the keys
    <div
      ref={ref}
      id={id}
      role="option"
      aria-selected={selected}
      // Not on enter: a list that scrolls under a resting pointer must keep its selection.
      onMouseMove={selected ? undefined : onSelect}
      onMouseDown={(event) => event.preventDefault()}
      onClick={onChoose}
      className="flex h-9 scroll-mt-9 scroll-mb-2 items-center gap-3 rounded-control px-3 aria-selected:bg-highlight"
    >
      <UIcon name={icon} className="shrink-0 text-foreground-muted" />
      <span title={label} className="max-w-3/4 shrink-0 truncate">
        <Emphasised text={label} part={query.trim()} />
      </span>
      <span className="min-w-0 flex-1 truncate text-foreground-muted">{description}</span>
      {hint && <span className="shrink-0 text-2xs text-foreground-muted">{hint}</span>}
    </div>
  );
}

function Emphasised({ text, part }: { text: string; part: string }) {
  const start = part ? text.toLowerCase().indexOf(part.toLowerCase()) : -1;
  if (start < 0) return text;
  const end = start + part.length;
  return (
    <>
      {text.slice(0, start)}
      <b className="font-semibold">{text.slice(start, end)}</b>
      {text.slice(end)}
    </>
  );
}

/** How many are new: a small accent pill, hidden at zero. */
export function CountBadge({ count }: { count: number }) {
  if (count <= 0) return null;
  return (
    <span className="figures inline-grid h-4 min-w-4 place-items-center rounded-full bg-accent px-1 font-semibold text-2xs text-on-accent">
      {count > 99 ? '99+' : count}
    </span>
  );
}

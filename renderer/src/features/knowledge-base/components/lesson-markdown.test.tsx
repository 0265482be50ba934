/*
 * Checks both outcomes for an image in a lesson: a cached one is drawn, a missing one leaves its
 * alternative text.
 */
import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { LessonMarkdown } from './lesson-markdown';

vi.mock('@/hooks/use-cached-image', () => ({
  useCachedImage: (source: string, category: string) => ({
    src: category === 'team' && source.includes('known') ? 'media-cache://1' : undefined,
  }),
}));

it('shows images from the cache, and the alternative text of one that it lacks', () => {
  const { container } = render(
    <LessonMarkdown markdown="![Squat](https://a.example/known) ![Lunge](https://a.example/gone)" />,
  );
  expect(screen.getByRole('img').getAttribute('src')).toBe('media-cache://1');
  // An img adds nothing to textContent, so the lone word shows that just the second image fell
  // back to text.
  expect(container.textContent?.trim()).toBe('Lunge');
});

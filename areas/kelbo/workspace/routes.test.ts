import { findKelboRoute, getKelboTabLayout, resolveKelboEntry } from './routes';

test.each([
  // All fit from 90 points each.
  ['bn', 646, 1, 7],
  ['bn', 645.9, 1, 4],
  ['cr', 826, 1, 9],
  ['bn', 340, 1, 4],
  ['bn', 339.9, 1, 3],
  // A large font counts like a narrow phone, a small one doesn't widen it.
  ['bn', 360, 1.2, 3],
  ['bn', 340, 0.5, 4],
] as const)('%s at %d points and font scale %d has %d tabs', (area, width, scale, count) => {
  const { quick, more } = getKelboTabLayout(area, width, scale);
  expect(quick).toHaveLength(count);
  expect([...quick, ...more]).toHaveLength(area === 'bn' ? 7 : 9);
});

test('finds destinations of their own area only', () => {
  expect(findKelboRoute('cr', 'Discover')).toBeNull();
  expect(findKelboRoute('bn', 'Discover')).toEqual({ area: 'bn', destination: 'Discover' });
  expect(resolveKelboEntry('engagements')).toEqual({ area: 'cr', destination: 'Work' });
  expect(resolveKelboEntry('toString')).toEqual({ area: 'bn', destination: 'Home' });
});

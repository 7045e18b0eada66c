import { useAppStore } from '@/store/appStore';
import { Text } from '@/ui/Text';
import { hasRole } from '../roles';
import { blocks, type ConsoleBlock } from './blocks';

/** The staff's desk. Settings scroll it. */
export function ConsoleScreen() {
  const user = useAppStore((state) => state.user);
  // What somebody's role is closed to takes one line, where it would stand.
  const parts: (ConsoleBlock | string[])[] = [];
  for (const block of blocks) {
    const [subject, roles] = block.closed ?? [];
    const before = parts.at(-1);
    if (!subject || !roles || hasRole(user, roles)) parts.push(block);
    else if (!Array.isArray(before)) parts.push([subject]);
    else if (!before.includes(subject)) before.push(subject);
  }
  return parts.map((part, index) =>
    Array.isArray(part) ? (
      <Text key={index} variant="caption" color="mutedText">
        {`Not for your role: ${part.join(', ')}`}
      </Text>
    ) : (
      <part.Block key={index} />
    ),
  );
}

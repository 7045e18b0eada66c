import { askFirst } from '@/areas/people/screens/contactAlerts';

/** Recordings aren't kept: whoever leaves one is asked. */
export const askToDiscard = (recorded: 'audio note' | 'video note', leave: () => void): void =>
  askFirst(
    {
      title: `Discard this ${recorded}?`,
      message: 'It has not been sent.',
      refusal: 'Keep it',
      answer: 'Discard',
      isDestructive: true,
    },
    leave,
  );

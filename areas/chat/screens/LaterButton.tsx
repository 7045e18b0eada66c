import type { ComponentProps } from 'react';

import { IconButton } from '@/ui/IconButton';

/** Keeps the place of what comes with a later version. */
export const LaterButton = (props: Omit<ComponentProps<typeof IconButton>, 'onPress'>) => (
  <IconButton disabled onPress={() => {}} {...props} />
);

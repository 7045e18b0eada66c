import type { ComponentProps } from 'react';

import { IconButton } from '@/ui/IconButton';

/** A disabled button for a feature of a later version. */
export const LaterButton = (props: Omit<ComponentProps<typeof IconButton>, 'onPress'>) => (
  <IconButton disabled onPress={() => {}} {...props} />
);

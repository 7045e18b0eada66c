import type { PropsWithChildren } from 'react';

interface CallEngineProviderProps extends PropsWithChildren {
  /** While false the engine sees no signed-in user and neither starts nor answers calls. */
  admitted?: boolean;
}

/** Where the call engine will live, around all screens. */
export const CallEngineProvider = ({ children }: CallEngineProviderProps) => children;

import { AccessibilityInfo } from 'react-native';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';

// Asked as the app begins: what opens before the phone has answered would move.
const motion = createStore(() => ({ isReduced: false }));
const keep = (isReduced: boolean) => motion.setState({ isReduced });
void AccessibilityInfo.isReduceMotionEnabled().then(keep);
AccessibilityInfo.addEventListener('reduceMotionChanged', keep);

/** Whether the phone's settings ask for less motion. Fading is still fine. */
export const useReducedMotion = (): boolean => useStore(motion, ({ isReduced }) => isReduced);

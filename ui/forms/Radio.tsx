import type { ComponentProps } from 'react';
import { View, type ViewProps } from 'react-native';

import { Icon } from '../Icon';
import { ListRow, type ListRowProps } from '../ListRow';
import { Touchable } from '../Touchable';

/** Around the answers to one question, of which one can be chosen. */
export const RadioGroup = (props: ViewProps) => <View accessibilityRole="radiogroup" {...props} />;

interface RadioProps extends ComponentProps<typeof Touchable> {
  isChosen: boolean;
}

/** An answer that draws itself, such as a colour or a picture. */
export const Radio = ({ isChosen, ...others }: RadioProps) => (
  <Touchable accessibilityRole="radio" aria-checked={isChosen} {...others} />
);

interface RadioRowProps extends ListRowProps {
  isChosen: boolean;
}

/** An answer in a list. Short lists are `Choices`. */
export const RadioRow = ({ isChosen, ...row }: RadioRowProps) => (
  <ListRow
    accessibilityRole="radio"
    aria-checked={isChosen}
    trailing={
      <Icon
        name={isChosen ? 'radio-button-on' : 'radio-button-off'}
        size={22}
        color={isChosen ? 'accent' : 'mutedText'}
      />
    }
    {...row}
  />
);

import { Image, type ImageProps } from 'expo-image';
import { useState } from 'react';

import { smallCopyOf } from '@/contract/smallPictures';

const withSmallCopies =
  /\/object\/public\/(brovik-catalog|chat-media\/brovik-(market|request-prepared|orders|sublet-progress))\//;

interface SmallPictureProps extends Omit<ImageProps, 'source'> {
  address: string;
}

/** A picture in a list or on a tile. From the server comes its small copy, if it has one. */
export function SmallPicture({ address, ...props }: SmallPictureProps) {
  const [wholeOnly, setWholeOnly] = useState('');
  const hasCopy = withSmallCopies.test(address) && wholeOnly !== address;
  return (
    <Image
      contentFit="cover"
      {...props}
      source={hasCopy ? smallCopyOf(address) : address}
      onError={() => hasCopy && setWholeOnly(address)}
    />
  );
}

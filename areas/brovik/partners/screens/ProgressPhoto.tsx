/*
 * Shows a small progress photo that opens in a viewer when pressed. Both pictures use the address
 * made by sharedFileAddress, and the viewer exists only while it is open.
 */
import { type ComponentProps, useState } from 'react';

import { sharedFileAddress } from '@/server/storageDownloads';
import { PictureViewer } from '@/ui/PictureViewer';
import { SmallPicture } from '@/ui/SmallPicture';
import { Touchable } from '@/ui/Touchable';

interface ProgressPhotoProps {
  address: string;
  style: ComponentProps<typeof SmallPicture>['style'];
}

/** How far a sublet's work has come. A press shows it on the whole screen. */
export function ProgressPhoto({ address, style }: ProgressPhotoProps) {
  const [isOpen, setOpen] = useState(false);
  const photo = sharedFileAddress(address);
  // Without a usable address nothing is drawn, not even an empty frame. The state hook has to stay
  // above this return, as hooks must run in the same order on every render.
  if (!photo) return null;
  return (
    <>
      <Touchable
        accessibilityLabel="Progress photo"
        accessibilityRole="imagebutton"
        feedback="fade"
        onPress={() => setOpen(true)}
      >
        <SmallPicture address={photo} style={style} />
      </Touchable>
      {isOpen && (
        <PictureViewer address={photo} label="Progress photo" onClose={() => setOpen(false)} />
      )}
    </>
  );
}

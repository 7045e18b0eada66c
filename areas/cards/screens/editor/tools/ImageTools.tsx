/*
 * Draws the placement, mask and crop controls for a picture element. The element passed in serves
 * to display current values; changes go through the studio inspector, which receives the studio
 * and not this element. Named choices set a property outright, while zoom and crop movement pass
 * just a direction and leave the step size to the inspector.
 */
import type { BcgImageElement } from '@/contract/cards/document';
import { changeProperties, stepProperty } from '../../../studio/inspector';
import { useIsBusy, useStudio } from '../../studioContext';
import { Group, Stepper, Tool, ToolGrid } from '../controls';

/**
 * Fit and mask are independent pairs: a picture can be cropped to fill and also masked to a
 * circle. "Centre crop" resets both offsets in a single patch and leaves the zoom alone.
 */
export function ImageTools({ element }: { element: BcgImageElement }) {
  const studio = useStudio();
  const disabled = useIsBusy();
  // A picture that stores none of these shows as fitted, unmasked and at zoom 1, so "Fit entire
  // image" and "Remove mask" appear active from the start. The defaults are not written back.
  const { imageFit = 'contain', imageMask = 'none', cropZoom = 1 } = element;
  const tool = { disabled };
  return (
    <Group label="IMAGE PLACEMENT AND CROPPING">
      <ToolGrid>
        <Tool
          {...tool}
          icon="scan-outline"
          label="Fit entire image"
          active={imageFit === 'contain'}
          onPress={() => void changeProperties(studio, { imageFit: 'contain' })}
        />
        <Tool
          {...tool}
          icon="crop-outline"
          label="Crop to fill"
          active={imageFit === 'cover'}
          onPress={() => void changeProperties(studio, { imageFit: 'cover' })}
        />
        <Tool
          {...tool}
          icon="person-circle-outline"
          label="Circle photo"
          active={imageMask === 'circle'}
          onPress={() => void changeProperties(studio, { imageMask: 'circle' })}
        />
        <Tool
          {...tool}
          icon="square-outline"
          label="Remove mask"
          active={imageMask === 'none'}
          onPress={() => void changeProperties(studio, { imageMask: 'none' })}
        />
      </ToolGrid>
      <Stepper
        {...tool}
        label={`Zoom ${cropZoom}×`}
        less="Zoom −"
        more="Zoom +"
        onStep={(direction) => stepProperty(studio, 'cropZoom', direction)}
      />
      <ToolGrid>
        <Tool
          {...tool}
          icon="chevron-back"
          label="Crop left"
          onPress={() => stepProperty(studio, 'cropOffsetX', -1)}
        />
        <Tool
          {...tool}
          icon="chevron-forward"
          label="Crop right"
          onPress={() => stepProperty(studio, 'cropOffsetX', 1)}
        />
        <Tool
          {...tool}
          icon="chevron-up"
          label="Crop up"
          onPress={() => stepProperty(studio, 'cropOffsetY', -1)}
        />
        <Tool
          {...tool}
          icon="chevron-down"
          label="Crop down"
          onPress={() => stepProperty(studio, 'cropOffsetY', 1)}
        />
        <Tool
          {...tool}
          icon="locate-outline"
          label="Centre crop"
          onPress={() => void changeProperties(studio, { cropOffsetX: 0, cropOffsetY: 0 })}
        />
      </ToolGrid>
    </Group>
  );
}

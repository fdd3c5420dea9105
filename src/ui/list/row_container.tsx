import type { CustomContainerComponentProps } from 'virtua';

/**
 * The element around the rows of a `Virtualizer`. The default element ignores taps while the list scrolls, and for a
 * moment afterwards.
 */
export const RowContainer = ({ style, ...props }: CustomContainerComponentProps) => (
  <div {...props} style={{ ...style, pointerEvents: undefined }} />
);

import { Column, Text } from '#/ui';

/** Says below a switch what it does. */
export const Note = ({ children }: { readonly children: string }) => (
  <Column>
    <Text tone="content" size={12}>
      {children}
    </Text>
  </Column>
);

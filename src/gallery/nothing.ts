/** What taps do where a scene only shows how something looks. */
export const nothing = () => undefined;

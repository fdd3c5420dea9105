// What tests need of the app's own modules when they work inside its page: `import('/inside.js')`.

export { h } from 'preact';
export * from '#/navigation';
export * from '#/pages/domain/routes';
export { host } from '#/platform/host';
export { showCustomerService } from '#/services/lx_kf_utils';
export * from '#/state';
export { List, TabView } from '#/ui';

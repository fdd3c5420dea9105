// What tests need of the app's own modules when they work inside its page: `import('/inside.js')`.

export { h } from 'preact';
export * from '#/navigation';
export * from '#/pages/portfolio/routes';
export { host } from '#/platform/host';
export { showCustomerService } from '#/services/customer_service';
export * from '#/state';
export { askAddress, askDateRange, List, showActionSheet, showLoading, TabView } from '#/ui';

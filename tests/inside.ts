// The app's modules for tests that run code in its page: `import('/inside.js')`.

export { h } from 'preact';
export { operationsDone } from '#/base/topics';
export * from '#/navigation';
export { batchLateBid } from '#/pages/bids/routes';
export * from '#/pages/portfolio/routes';
export { host } from '#/platform/host';
export { showCustomerService } from '#/services/customer_service';
export * from '#/state';
export {
  askAddress,
  askDateRange,
  List,
  showActionSheet,
  showAlert,
  showConfirm,
  showLoading,
  TabView,
  toast,
} from '#/ui';

import type { Canvas } from "../model";
import type { MenuItem } from "./page-menus";

/** The entries of the canvas's menu, by the key that choosing one hands over. */
export function menuItems(canvas: Canvas): Record<string, MenuItem> {
  const selected = () => canvas.getActiveObjects();
  const disabled = () => selected().length === 0;
  const nothingToPaste = () => !globalThis.zunCopyObject;
  const onlyOne = () => selected().length === 1;

  return {
    cut: { name: "Cut", icon: "cut", disabled },
    copy: { name: "Copy", icon: "copy", disabled },
    paste: { name: "Paste", icon: "paste", disabled: nothingToPaste },
    paste_here: { name: "Paste at here", disabled: nothingToPaste },
    duplicate: { name: "Duplicate", icon: "duplicate", disabled },
    delete: { name: "Delete", icon: "delete", disabled },
    rotate: {
      name: "Rotate",
      visible: () => selected().length > 0,
      items: Object.fromEntries([0, 90, 180, 270].map((angle) => [`rotate_${angle}_degrees`, { name: `Rotate ${angle} degrees` }])),
    },
    order: {
      name: "Order",
      visible: onlyOne,
      items: {
        order_bring_to_front: { name: "Bring to Front" },
        order_bring_forward: { name: "Bring Forward" },
        order_bring_backward: { name: "Bring Backward" },
        order_send_to_back: { name: "Send to Back" },
      },
    },
    faker_to_page: {
      name: "Faker",
      visible: () => !!globalThis.fakerOrvane && onlyOne() && selected()[0]!.zunElementType === "text",
      items: {
        faker_to_page_name: { name: "Name" },
        faker_to_page_first_name: { name: "First Name" },
        faker_to_page_last_name: { name: "Last Name" },
        faker_to_page_address: { name: "Address" },
        faker_to_page_catch_phrase: { name: "Catch Phrase" },
        faker_to_page_phone_number: { name: "Phone Number" },
        faker_to_page_job_title: { name: "Job Title" },
        faker_to_page_company: { name: "Company" },
        faker_to_page_email: { name: "Email" },
      },
    },
    calendar: {
      name: "Set Calendar",
      icon: "calendar_month",
      visible: () => onlyOne() && !!selected()[0]!.zunActivateCalendar,
    },
  };
}

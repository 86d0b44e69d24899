console.log("Tolvane Notebook");
